/*
 * Looks up how a surface style changes a burst: styles with a row get their own factors, the
 * others a plain burst with the defaults.
 */
#include "effects/MaterialBurst.h"

namespace Marrowvane {

const MaterialBurst& MaterialBurst::For(SurfaceStyle style) {
    using enum SurfaceStyle;
    struct Row { SurfaceStyle style; MaterialBurst burst; };
    // The values are matched to the fields of MaterialBurst by position, so a new field there has
    // to keep the order of these columns. Stone's tint of 0.6 leaves 40 % of a chunk's own colour.
    static const Row rows[] = {
        //         juice  count speed  life   shake  stop   tint   hues  colour
        {Tanghulu, {0,     2.4f, 1.6f,  0.8f,  1.3f,  1.3f,  0.28f, 0,    {1, 1, 1}}},
        {Frozen,   {0,     2.4f, 1.6f,  0.8f,  1.3f,  1.3f,  0.28f, 0,    {0.85f, 0.95f, 1}}},
        {Glass,    {0,     2.4f, 1.6f,  0.8f,  1.3f,  1.3f,  0.28f, 0,    {1, 1, 1}}},
        {Wax,      {0.25f, 0.6f, 0.6f,  1,     0.6f,  0.7f,  0,     0,    {1, 1, 1}}},
        {Gilded,   {0,     1.3f, 1.2f,  1,     1.2f,  1,     0.6f,  0,    {1, 0.9f, 0.45f}}},
        {Pixel,    {0,     1.1f, 1,     1,     1,     1,     0,     0,    {1, 1, 1}}},
        {Stone,    {0,     1.3f, 0.75f, 1.2f,  1.7f,  1.5f,  0.6f,  0,    {0.55f, 0.55f, 0.53f}}},
        {Crystal,  {0,     2.2f, 1.55f, 0.9f,  1.35f, 1.35f, 0.2f,  0.7f, {0.9f, 0.95f, 1}}},
        {Cosmic,   {0,     2.8f, 0.85f, 1.8f,  1.6f,  1.5f,  0.7f,  0,    {0.66f, 0.58f, 1}}},
    };
    for (const Row& row : rows)
        if (row.style == style) return row.burst;
    // Static like the rows, so the returned reference stays valid.
    static const MaterialBurst plain;
    return plain;
}

} // namespace Marrowvane
