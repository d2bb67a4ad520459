/*
 * Assembles the seed images, each a file name, a size and SVG markup, when the module is first
 * imported. Drawing data for people, surroundings, moods and announcements is turned into markup
 * by the portrait, sticker and cover steps, and createImage adds the svg root around it. The
 * exported list gathers the results with a few finished drawings. The drawing order inside each
 * image sets what is in front, and the names are also used elsewhere: the seed creators' avatar
 * paths end in studio.jpg and paper-moon.jpg.
 */
import { drawBust } from './bust';
import type { PersonDrawing } from './bust';
import { drawCloud } from './cloud';
import { browsablePeople } from './browsablePeople';
import { greenhouse } from './greenhouse';
import { drawMochi, moodFaces } from './mochi';
import { npcDrawings } from './npcDrawings';
import { builtInRoles } from './builtInRoles';
import { announcementImages, studioAvatar } from './announcementImages';
import { paperMoon } from './paperMoon';
import { people } from './people';
import { places } from './places';
import type { SceneRenderer } from './scenery';
import { createGradient, group, rect, svg } from './shapes';

/**
 * width and height repeat the size that is already in the svg root of content, so a reader of the
 * list need not parse the markup. The name may contain a folder, as in roles/.
 */
interface Picture {
  name: string;
  width: number;
  height: number;
  content: string;
}

const createImage = (name: string, width: number, height: number, content: string): Picture => ({
  name,
  width,
  height,
  content: svg(width, height, content),
});

/**
 * behind is asked for a 640 square whatever the final size, so callers that need another size must
 * scale the result, as npcPortraits does.
 */
const drawPortrait = (behind: SceneRenderer, person: PersonDrawing) =>
  behind(640, 640) + group(drawBust(person), 'transform="translate(-4 12) scale(1.08)"');

/**
 * Two portraits of each role: a square portrait for lists, and a tall portrait for whole screens.
 * In the tall portrait, the face must be above the card with the role's description.
 */
const portraits = Object.entries({
  ...people,
  ...Object.fromEntries(
    Object.entries(browsablePeople).map(([name, { person }]) => [name, person]),
  ),
}).flatMap(([name, person]) => {
  // Built-in places come first, then the place kept with the browsable person. Someone with
  // neither is left out silently, without an error, so a missing portrait can mean that the keys
  // do not match.
  const place = places[name] ?? browsablePeople[name]?.place;
  if (!place) return [];
  // The three parts of the tall portrait are stacked from back to front: surroundings, bust,
  // foreground. The bust is enlarged by 1.4 and moved down by 161, so a point at y = 300 lands at
  // 581, well above the table edge at about 1131.
  const bust = drawBust(person);
  return [
    createImage(`${name}.jpg`, 640, 640, drawPortrait(place.behind, person)),
    createImage(
      `${name}-scene.jpg`,
      780,
      1688,
      place.behind(780, 1688) +
        group(bust, 'transform="translate(-30 161) scale(1.4)"') +
        place.before(780, 1688),
    ),
  ];
});

/**
 * Each mood gives two stickers that share the same face markup, one per character. The mood's key
 * becomes part of both file names, so renaming a mood renames the files.
 */
const stickers = Object.entries(moodFaces).flatMap(([mood, content]) => [
  createImage(`sticker-${mood}.png`, 360, 360, drawMochi(content)),
  createImage(`cloud-${mood}.png`, 360, 360, drawCloud(content)),
]);

/** Draws the cover of a sticker category: a character on a gradient. */
function drawCover(creature: string, colors: string[]): string {
  // Each cover creates its own gradient, so the ids differ between covers. Without the defs in the
  // markup the background would have no gradient to refer to.
  const { definition, fill } = createGradient(colors);
  return (
    `<defs>${definition}</defs>` +
    rect(0, 0, 240, 240, fill) +
    group(creature, 'transform="translate(12 12) scale(0.6)"')
  );
}

/**
 * The exclamation marks only quiet the type checker. The happy face must exist in moodFaces, as
 * nothing checks it at run time.
 */
const covers = [
  createImage(
    'cover-mochi.png',
    240,
    240,
    drawCover(drawMochi(moodFaces.happy!), ['#ffd0de', '#ff9cbe']),
  ),
  createImage(
    'cover-cloud.png',
    240,
    240,
    drawCover(drawCloud(moodFaces.happy!), ['#c4e9fb', '#8ecdf0']),
  ),
];

const newcomerPortraits = Object.entries(builtInRoles).map(([id, { behind, person }]) =>
  createImage(`roles/${id}.png`, 640, 640, drawPortrait(behind, person)),
);

/**
 * Scaling by 0.4 turns the 640 layout into 256. Without the group, only the upper left part of the
 * portrait would be visible.
 */
const npcPortraits = Object.entries(npcDrawings).map(([name, { behind, person }]) =>
  createImage(
    `neighbour-${name}.jpg`,
    256,
    256,
    group(drawPortrait(behind, person), 'transform="scale(0.4)"'),
  ),
);

/**
 * Names should stay unique across all the parts joined here, since nothing in this list removes or
 * reports duplicates.
 */
export const seedImages: Picture[] = [
  ...portraits,
  createImage('noa-scene-2.jpg', 780, 1688, greenhouse.window),
  createImage('noa-scene-3.jpg', 780, 1688, greenhouse.outside),
  ...newcomerPortraits,
  ...npcPortraits,
  ...stickers,
  ...covers,
  createImage('studio.jpg', 640, 640, studioAvatar),
  createImage('paper-moon.jpg', 640, 640, paperMoon),
  ...announcementImages.map(({ name, width, height, content }) =>
    createImage(name, width, height, content),
  ),
];
