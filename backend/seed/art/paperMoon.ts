import { drawStars } from './scenery';
import { createGradient, createSeededRandomGenerator, group, path, rect } from './shapes';

/** A row of round clouds that look like cut paper. */
function clouds(y: number, color: string, seed: number): string {
  const next = createSeededRandomGenerator(seed);
  const tops = Array.from({ length: 7 }, (_, index) => {
    const radius = 58 + next() * 34;
    return `<circle cx="${index * 106}" cy="${y + next() * 24}" r="${radius}" fill="${color}"/>`;
  });
  return tops.join('') + rect(0, y + 20, 640, 640 - y, color);
}

const sky = createGradient(['#5b4b8a', '#b5739d', '#f7b48f']);

const crescent = 'M392 118 A150 150 0 1 0 470 352 A124 124 0 0 1 392 118 Z';

/** The logo of a sample creator (a user who publishes roles): a moon above clouds. */
export const paperMoon =
  `<defs>${sky.definition}</defs>` +
  rect(0, 0, 640, 640, sky.fill) +
  group(drawStars(640, 420), 'opacity="0.5"') +
  group(path(crescent, '#d9a45f'), 'transform="translate(10 8)"') +
  path(crescent, '#ffe9b8') +
  clouds(470, '#f6c9c2', 5) +
  clouds(548, '#fff3ee', 9);
