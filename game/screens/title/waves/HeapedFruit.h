#pragma once

namespace Marrowvane {

// The drawings in "Art/Fruit" that lie in the title's sea, on the story's hills and in the piles of the credits. Their order
// decides where each lies.
constexpr const char* HeapedFruit[] = {"strawberry", "grape", "orange", "kiwi", "pomegranate", "apple",
                                       "watermelon", "pineapple", "banana", "coconut", "dragonfruit", "durian"};

} // namespace Marrowvane
