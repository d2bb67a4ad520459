import { drawBust } from './bust';
import { drawMochi, moods } from './mochi';
import { emblem, talkNotice, welcomeNotice } from './notices';
import { people } from './people';
import { places } from './places';
import { group, svg } from './shapes';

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

/** A square portrait for lists, and a tall one for whole screens. */
const portraits = Object.entries(people).flatMap(([name, person]) => {
  const place = places[name];
  if (!place) return [];
  const bust = drawBust(person);
  return [
    picture(
      `${name}.jpg`,
      640,
      640,
      place.behind(640, 640) + group(bust, 'transform="translate(-4 12) scale(1.08)"'),
    ),
    picture(
      `${name}-scene.jpg`,
      780,
      1688,
      place.behind(780, 1688) +
        group(bust, 'transform="translate(0 436) scale(1.3)"') +
        place.before(780, 1688),
    ),
  ];
});

const stickers = Object.entries(moods).map(([mood, content]) =>
  picture(`sticker-${mood}.png`, 360, 360, drawMochi(content)),
);

export const pictures: Picture[] = [
  ...portraits,
  ...stickers,
  picture('studio.jpg', 640, 640, emblem),
  picture('notice-welcome.jpg', 1200, 675, welcomeNotice),
  picture('notice-talk.jpg', 1200, 675, talkNotice),
];
