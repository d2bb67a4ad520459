/*
 * Draws 36 snowflakes, every third one a crystal, that fall at an even pace and drift sideways
 * through 300 frames.
 */
import { animation, createRandom, fill, layer, path, round, stroke } from './build';

const FRAMES = 300;
const [WIDTH, HEIGHT] = [1080, 2100];
const ABOVE = -60;
const BELOW = HEIGHT + 60;

const random = createRandom(25);

const crystal = (size: number) => {
  // Three lines through the centre make six arms.
  const arms = [0, 60, 120].map((degrees) => {
    const [x, y] = [Math.cos, Math.sin].map((of) =>
      Math.round(of((degrees * Math.PI) / 180) * size),
    );
    return `M${-x!} ${-y!}L${x} ${y}`;
  });
  return path(arms.join(''), stroke('#FFFFFF', 5));
};

/**
 * Each snowflake leaves at the bottom and re-enters at the top, so that the animation loops
 * seamlessly.
 */
const flakes = Array.from({ length: 36 }, (_, at) => {
  const [x, y, size] = [random(0, WIDTH), random(0, HEIGHT), random(10, 30)];
  const drift = random(-60, 60);
  // The distance still to fall decides when a flake leaves. From y = 1050, 1110 of 2220 units
  // remain, so it leaves at frame 150 and has the rest of the loop to return to 1050.
  const gone = Math.round(((BELOW - y) / (BELOW - ABOVE)) * FRAMES);
  return layer({
    at: [
      [0, [x, y]],
      [gone, [x + drift, BELOW]],
      [gone + 1, [x - drift, ABOVE]],
      [FRAMES, [x, y]],
    ],
    ease: 'even',
    opacity: random(50, 95),
    shapes: at % 3 ? [round([0, 0], [size, size], fill('#FFFFFF'))] : [crystal(size)],
  });
});

export const snow = animation({
  name: 'snow',
  size: [WIDTH, HEIGHT],
  frames: FRAMES,
  layers: flakes,
});
