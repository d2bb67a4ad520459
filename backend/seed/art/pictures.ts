/*
 * Builds the list of named pictures as SVG markup, computed once while the module loads. People,
 * places, stickers and notices come in as drawing data; small local helpers place them on a
 * canvas, and picture wraps the result in an svg root of the stated size. The extension in a name
 * is only part of the name: the content is SVG text for .jpg and .png alike. Within a picture,
 * markup that comes later is painted over what comes earlier, so the order of each concatenation
 * matters.
 */
import { drawBust } from './bust';
import type { Person } from './bust';
import { drawCloud } from './cloud';
import { found } from './found';
import { greenhouse } from './greenhouse';
import { drawMochi, moods } from './mochi';
import { neighbours } from './neighbours';
import { newcomers } from './newcomers';
import { emblem, notices } from './notices';
import { paperMoon } from './paperMoon';
import { people } from './people';
import { places } from './places';
import type { Draw } from './scenery';
import { gradient, group, rect, svg } from './shapes';

interface Picture {
  name: string;
  width: number;
  height: number;
  content: string;
}

const picture = (name: string, width: number, height: number, content: string): Picture => ({
  name,
  width,
  height,
  content: svg(width, height, content),
});

/**
 * The background must come first, or it would cover the bust. The scale applies before the shift,
 * so bust point (300, 300) lands at (320, 336), and x = 300 becomes the middle of the 640 square.
 */
const drawPortrait = (behind: Draw, person: Person) =>
  behind(640, 640) + group(drawBust(person), 'transform="translate(-4 12) scale(1.08)"');

/**
 * A square portrait for lists, and a tall one for whole screens, where the face must be above the
 * card about the role.
 */
const portraits = Object.entries({
  ...people,
  ...Object.fromEntries(Object.entries(found).map(([name, { person }]) => [name, person])),
}).flatMap(([name, person]) => {
  // If a name is in both people and found, the person from found wins because it is spread last,
  // but the place from places wins. A person with no place gets no pictures at all.
  const place = places[name] ?? found[name]?.place;
  if (!place) return [];
  // In the tall scene, bust x = 300 lands at 300 * 1.4 - 30 = 390, the middle of 780. The part in
  // front is added last so that it covers the lower end of the bust.
  const bust = drawBust(person);
  return [
    picture(`${name}.jpg`, 640, 640, drawPortrait(place.behind, person)),
    picture(
      `${name}-scene.jpg`,
      780,
      1688,
      place.behind(780, 1688) +
        group(bust, 'transform="translate(-30 161) scale(1.4)"') +
        place.before(780, 1688),
    ),
  ];
});

const stickers = Object.entries(moods).flatMap(([mood, content]) => [
  picture(`sticker-${mood}.png`, 360, 360, drawMochi(content)),
  picture(`cloud-${mood}.png`, 360, 360, drawCloud(content)),
]);

/** Draws the cover of a sticker category: a character on a gradient. */
function drawCover(creature: string, colors: string[]): string {
  // The fill only refers to the gradient by id, so the definition has to be put into the same
  // markup. The creature is drawn for 360: 360 * 0.6 = 216, plus 12 on both sides, fills the 240
  // cover.
  const { definition, fill } = gradient(colors);
  return (
    `<defs>${definition}</defs>` +
    rect(0, 0, 240, 240, fill) +
    group(creature, 'transform="translate(12 12) scale(0.6)"')
  );
}

const covers = [
  picture('cover-mochi.png', 240, 240, drawCover(drawMochi(moods.happy!), ['#ffd0de', '#ff9cbe'])),
  picture('cover-cloud.png', 240, 240, drawCover(drawCloud(moods.happy!), ['#c4e9fb', '#8ecdf0'])),
];

const newcomerPortraits = Object.entries(newcomers).map(([id, { behind, person }]) =>
  picture(`roles/${id}.png`, 640, 640, drawPortrait(behind, person)),
);

/**
 * The portrait is laid out for 640, and 640 * 0.4 = 256, so scaling the whole group fits the small
 * picture without a second layout.
 */
const neighbourPortraits = Object.entries(neighbours).map(([name, { behind, person }]) =>
  picture(
    `neighbour-${name}.jpg`,
    256,
    256,
    group(drawPortrait(behind, person), 'transform="scale(0.4)"'),
  ),
);

export const pictures: Picture[] = [
  ...portraits,
  picture('noa-scene-2.jpg', 780, 1688, greenhouse.window),
  picture('noa-scene-3.jpg', 780, 1688, greenhouse.outside),
  ...newcomerPortraits,
  ...neighbourPortraits,
  ...stickers,
  ...covers,
  picture('studio.jpg', 640, 640, emblem),
  picture('paper-moon.jpg', 640, 640, paperMoon),
  ...notices.map(({ name, width, height, content }) => picture(name, width, height, content)),
];
