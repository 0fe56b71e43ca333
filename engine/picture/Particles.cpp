/*
 * Ages and moves a pool of particles every frame and turns them into quads for the list a camera
 * draws. Emission puts a particle into the pool with its random numbers and picture row already
 * chosen; the late update then ages, steers and moves it and closes the gaps left by the dead.
 * Drawing leaves the particles as they are and takes size, colour and picture column from curves
 * over their age, which runs from 0 to 1. For hollow systems a map of the squares that show
 * something, built when first drawn, splits a picture into smaller quads.
 */
#include "engine/picture/Particles.h"

#include "engine/core/Maths.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/picture/driver/WorldList.h"

#include <algorithm>
#include <bit>

namespace Engine {

// Keys must be sorted by their place. Before the first and after the last one the value is held.
float LifeCurve::At(float age) const {
    if (keys.empty()) return 1;
    if (age <= keys.front().at) return keys.front().value;
    for (std::size_t i = 1; i < keys.size(); ++i) {
        const Key &a = keys[i - 1], &b = keys[i];
        // The first key beyond the age ends the search, so a.at <= age < b.at holds below and the
        // length is above zero, even if two keys share a place.
        if (age >= b.at) continue;
        const float length = b.at - a.at, t = (age - a.at) / length;
        if (!eased) return a.value + (b.value - a.value) * t;
        const float t2 = t * t, t3 = t2 * t;
        // Cubic Hermite curve. The tangents are slopes over a whole life, so the length of the
        // piece scales them to it. With both at zero, going from 0 to 1, t = 0.25 gives 0.156
        // instead of the straight 0.25.
        return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.tangentOut + (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.tangentIn;
    }
    return keys.back().value;
}

Color LifeGradient::At(float age) const {
    if (keys.empty()) return {};
    if (age <= keys.front().at) return keys.front().color;
    for (std::size_t i = 1; i < keys.size(); ++i) {
        const Key &a = keys[i - 1], &b = keys[i];
        if (age < b.at) return steps ? a.color : Lerp(a.color, b.color, (age - a.at) / (b.at - a.at));
    }
    return keys.back().color;
}

struct ParticleSystem::Particle {
    Vec3 position, velocity;
    float age, perLife;  // 0 to 1, and 1 / seconds
    Vec2 size;
    Color32 color;
    float angle, spin;
    std::uint16_t column, row;
    Vec4 random;
};

struct ParticleSystem::Pool {
    std::vector<Particle> particles;
    // Must not be zero, since the xorshift below would then stay at zero; Emit seeds it before the
    // first draw.
    std::uint32_t chance;
    std::vector<std::uint64_t> squares;  // of a hollow system: a bit for each square of each picture of the grid

    // Looks only: it never touches the game's own source of chance.
    float Random() {
        chance ^= chance << 13;
        chance ^= chance >> 17;
        chance ^= chance << 5;
        // The upper 24 bits fit a float exactly, so the result runs from 0 up to but not including
        // 1.
        return float(chance >> 8) / float(1 << 24);
    }
};

// Constructor and destructor stand here because the header only declares Pool, and unique_ptr
// needs the whole type to delete it.
ParticleSystem::ParticleSystem() : pool(std::make_unique<Pool>()) {}
ParticleSystem::~ParticleSystem() = default;

int ParticleSystem::Count() const { return int(pool->particles.size()); }

void ParticleSystem::Clear(bool withChildren) {
    // Clearing keeps the reserved memory, so with an unchanged capacity the next emission neither
    // allocates nor seeds chance anew.
    pool->particles.clear();
    if (withChildren)
        for (ParticleSystem* below : GetNode().AllInChildren<ParticleSystem>(true)) below->pool->particles.clear();
}

void ParticleSystem::Emit(const Emission& emission) {
    auto& particles = pool->particles;
    // Written as a negation so that a life that is not a number is turned away together with zero
    // and negative ones; 1 / life below relies on it.
    if (int(particles.size()) >= capacity || !(emission.life > 0)) return;
    // True at the first emission and after capacity has been raised; chance starts again from the
    // same seed both times.
    if (particles.capacity() < std::size_t(capacity)) {
        particles.reserve(std::size_t(capacity));
        pool->chance = 0x9e3779b9u;
    }
    Particle particle{emission.position, emission.velocity, 0, 1 / emission.life, emission.size, emission.color,
                      emission.angle * DegToRad, emission.spin * DegToRad, 0, 0, {}};
    particle.random = {pool->Random(), pool->Random(), pool->Random(), pool->Random()};
    // As the random number stays below 1, the column stays below the number of columns. The same
    // number also goes to a custom shader, so there it is tied to the picture.
    if (frames == Frames::RandomOne) particle.column = std::uint16_t(particle.random.x * float(columns));
    particle.row = std::uint16_t(row >= 0 ? row : int(particle.random.y * float(rows)));
    particles.push_back(particle);
}

void ParticleSystem::LateUpdate() {
    auto& particles = pool->particles;
    if (particles.empty()) return;
    const float dt = realTime ? Time::RealDelta() : Time::Delta();
    if (dt <= 0) return;
    // Drag as an exponential gives the same slowing over a second at any frame rate.
    const float fall = gravity * 9.81f * dt, slow = drag > 0 ? std::exp(-drag * dt) : 1;
    // The share is also independent of the frame rate: dampening 0.5 gives 0.293 in a frame of
    // 1/60 s, and two such frames make 0.5. From 1 upwards the speed drops to the limit at once.
    const float towardsLimit = dampening > 0 ? 1 - std::pow(1 - std::min(dampening, 1.f), dt * 30) : 0;
    // Survivors move forward over the dead in one pass. The write place never overtakes the read
    // place, and the order of emission, which is the order of drawing, is kept.
    Particle* kept = particles.data();
    for (Particle& particle : particles) {
        particle.age += dt * particle.perLife;
        if (particle.age >= 1) continue;
        Vec3& velocity = particle.velocity;
        velocity.y -= fall;
        velocity = velocity * slow;
        if (towardsLimit > 0)
            if (const float speed = velocity.Length(); speed > speedLimit) velocity = velocity * ((speed + (speedLimit - speed) * towardsLimit) / speed);
        particle.position += velocity * dt;
        particle.angle += particle.spin * dt;
        if (kept != &particle) *kept = particle;
        ++kept;
    }
    particles.resize(std::size_t(kept - particles.data()));
}

Rect ParticleSystem::WorldBounds() const {
    if (pool->particles.empty()) return {GetNode().Position().x, GetNode().Position().y, 0, 0};
    Vec2 low{1e30f, 1e30f}, high{-1e30f, -1e30f};
    for (const Particle& particle : pool->particles) {
        // Half of the longer side is taken both ways.
        const float reach = std::max(particle.size.x, particle.size.y) / 2;
        low = {std::min(low.x, particle.position.x - reach), std::min(low.y, particle.position.y - reach)};
        high = {std::max(high.x, particle.position.x + reach), std::max(high.y, particle.position.y + reach)};
    }
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// --- Hollow pictures ---

namespace {

constexpr int Squares = 8;  // each way

Gpu::Quad PartOf(const Gpu::Quad& whole, int square) {
    // Squares count from the bottom left, row by row: square 10 is x 2, y 1. FindSquares numbers
    // its bits in the same way.
    const int x = square % Squares, y = square / Squares;
    // Neighbours share their corners to the last bit, so that no gap shows between them.
    const auto corner = [&](int right, int up) {
        return whole.origin + whole.right * (float(x + right) / float(Squares)) + whole.up * (float(y + up) / float(Squares));
    };
    const Vec2 from = corner(0, 0), size = whole.uv.Size() / float(Squares);
    return {from, corner(1, 0) - from, corner(0, 1) - from, whole.color,
            {whole.uv.x + size.x * float(x), whole.uv.y + size.y * float(y), size.x, size.y}};
}

} // namespace

void ParticleSystem::FindSquares() {
    const auto count = std::size_t(columns * rows);
    // The map is kept while the number of pictures stays the same; a later change of material or
    // texture does not rebuild it.
    if (pool->squares.size() == count) return;
    const Texture* picture = materials.empty() || !materials[0] ? nullptr : materials[0]->GetTexture("_MainTex");
    const bool known = picture && picture->Readable();
    // Without readable pixels all 64 bits are set, so the whole picture is drawn.
    pool->squares.assign(count, known ? 0 : ~std::uint64_t(0));
    if (!known) return;
    const int width = picture->Width() / columns, height = picture->Height() / rows;
    for (int y = 0; y < height * rows; ++y)
        for (int x = 0; x < width * columns; ++x) {
            if (picture->Pixel(x, y).a == 0) continue;
            // Pixel rows count from the bottom but picture rows from the top, hence the reversal.
            std::uint64_t& squares = pool->squares[std::size_t((rows - 1 - y / height) * columns + x / width)];
            // A texel may lie in two squares, and by rounding a hair beside its place.
            const auto square = [](float at, int size) { return std::clamp(int(at * float(Squares) / float(size)), 0, Squares - 1); };
            // In a picture 256 wide a square has 32 texels. Texel 31 reaches from 30.9 to 32.1 and
            // so marks squares 0 and 1.
            for (const float up : {-0.1f, 1.1f})
                for (const float right : {-0.1f, 1.1f})
                    squares |= std::uint64_t(1) << (square(float(y % height) + up, height) * Squares + square(float(x % width) + right, width));
        }
}

void ParticleSystem::AddTo(Gpu::WorldList& list) {
    const auto& particles = pool->particles;
    if (particles.empty()) return;
    const auto columnOf = [&](const Particle& particle) {
        if (frames != Frames::OverLife) return int(particle.column);
        // A curve without keys would give 1 and hold the last column, so age itself serves as the
        // share. With 4 columns, age 0.6 gives 2.4 and thus column 2.
        const float share = frameOverLife.keys.empty() ? particle.age : frameOverLife.At(particle.age);
        return std::clamp(int(share * float(columns)), 0, columns - 1);
    };
    // Custom particles stay whole, because their facts go along with the quads one to one.
    const bool parted = hollow && !custom;
    const auto squaresOf = [&](const Particle& particle) { return pool->squares[std::size_t(particle.row * columns + columnOf(particle))]; };
    int count = Count();
    if (parted) {
        FindSquares();
        count = 0;
        // The quads are reserved before they are written, so this sum must match what the loop
        // below puts out.
        for (const Particle& particle : particles) count += std::popcount(squaresOf(particle));
        if (count == 0) return;
    }
    Material* material = materials.empty() ? nullptr : materials[0].Get();
    const Gpu::Look look{material, HasValues() ? &values : nullptr, 0, custom ? Gpu::Shape::Particles : Gpu::Shape::Sprites};
    Gpu::ParticleFacts* facts = nullptr;
    Gpu::Quad* quad = list.AddQuads(*this, GetNode().Depth(), list.Number(look), count, custom ? &facts : nullptr);

    const Vec2 cell{1.f / float(std::max(columns, 1)), 1.f / float(std::max(rows, 1))}, hair = cell * (1.f / 4096);  // never a neighbour's texel
    const bool grows = !sizeOverLife.keys.empty(), fades = !colorOverLife.keys.empty();
    for (const Particle& particle : particles) {
        const Vec2 size = grows ? particle.size * sizeOverLife.At(particle.age) : particle.size;
        const Color color = fades ? Color(particle.color) * colorOverLife.At(particle.age) : Color(particle.color);
        const int column = columnOf(particle);
        Gpu::Quad whole;
        if (facing == Facing::Stretched) {
            const Vec2 velocity = particle.velocity.XY();
            const float speed = velocity.Length();
            const Vec2 way = speed > 1e-5f ? velocity / speed : Vec2{1, 0};
            // The particle's own angle has no effect here. Size 2, lengthScale 1, speed 10 and
            // velocityScale 0.1 give a length of 3; one at rest lies along x.
            whole.right = way * (size.x * lengthScale + speed * velocityScale);
            whole.up = Vec2{-way.y, way.x} * size.y;
        } else if (particle.angle != 0) {
            const SineCosine turn(particle.angle);
            whole.right = Vec2{turn.cosine, turn.sine} * size.x;
            whole.up = Vec2{-turn.sine, turn.cosine} * size.y;
        } else {
            whole.right = {size.x, 0};
            whole.up = {0, size.y};
        }
        whole.origin = particle.position.XY() - (whole.right + whole.up) * 0.5f;
        whole.color = color;
        // Row 0 is on top while v grows upwards: with 4 rows, row 1 begins at 0.5. The hair is
        // taken off at both ends.
        whole.uv = {cell.x * float(column) + hair.x, 1 - cell.y * float(particle.row + 1) + hair.y, cell.x - 2 * hair.x, cell.y - 2 * hair.y};
        if (parted) {
            // Takes the lowest set bit, then clears it, until none is left.
            for (std::uint64_t left = squaresOf(particle); left; left &= left - 1) *quad++ = PartOf(whole, std::countr_zero(left));
            continue;
        }
        *quad++ = whole;
        if (facts) *facts++ = {particle.position, particle.age, size, particle.perLife, 0, particle.velocity, 0, particle.random};
    }
}

} // namespace Engine
