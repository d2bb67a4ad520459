import type { PersonDrawing } from './bust';
import { drawFold, drawGlasses, drawShoulders, people } from './people';
import { combineLayers, createGlow, createSky } from './scenery';
import type { SceneRenderer } from './scenery';
import { ellipse, line, path, rect } from './shapes';

const longHair = people.noa!;
const shortHair = people.elias!;
const pinned = people.mika!;
const tousledHair = people.theo!;
const bobHair = people.kit!;
const wavyHair = people.ada!;
const oldPerson = people.wren!;

const recolor = (drawing: string, from: string, to: string) => drawing.replaceAll(from, to);
const wall = (top: string, bottom: string): SceneRenderer =>
  combineLayers(createSky([top, bottom]), createGlow(0.3, 0.25, 0.7, '#ffffff'));

const jumper = (color: string, collar: string) =>
  drawShoulders(color) +
  path('M236 468 Q300 540 364 468 L380 492 Q300 580 220 492 Z', collar) +
  drawFold('M128 640 Q150 700 146 780') +
  drawFold('M470 640 Q450 700 456 780');

const apron = (color: string) =>
  path('M190 560 L214 780 L386 780 L410 560 Q300 600 190 560 Z', color) +
  line('M196 562 L236 480 M404 562 L364 480', color, 18);

/** The avatars of the fictional users who post and comment in the communities of roles, by id. */
export const npcDrawings: Record<string, { behind: SceneRenderer; person: PersonDrawing }> = {
  june: {
    behind: wall('#f3b98f', '#e0876b'),
    person: {
      ...bobHair,
      skin: '#f1c6a4',
      shade: '#bf8765',
      hair: '#8c3b2e',
      brows: '#6f2d23',
      hairBack: recolor(bobHair.hairBack, '#9382c6', '#6f2d23'),
      hairFront: recolor(bobHair.hairFront, '#e4daff', '#c9705c'),
      clothes: jumper('#f6efe3', '#e7d9c2') + apron('#4d6b5c'),
      extras: '',
      smile: 15,
    },
  },
  otto: {
    behind: wall('#a9c0cf', '#6d8ba1'),
    person: { ...oldPerson, clothes: jumper('#566f5a', '#3f5544'), smile: 6 },
  },
  pia: {
    behind: wall('#f7d774', '#efae4e'),
    person: {
      ...pinned,
      skin: '#c98f66',
      shade: '#8c5a3b',
      hair: '#1f1a1e',
      clothes:
        jumper('#4b66b0', '#8ea4de') + line('M214 520 L190 780 M386 520 L410 780', '#e9edf8', 16),
      extras: drawGlasses('#2c2a38'),
      smile: 17,
    },
  },
  ravi: {
    behind: wall('#8ed0c0', '#4b9a94'),
    person: {
      ...shortHair,
      skin: '#a9714c',
      shade: '#6f452c',
      clothes:
        drawShoulders('#e3663f') +
        path('M236 468 L300 540 L364 468 L380 500 L300 580 L220 500 Z', '#b84a2b') +
        line('M300 580 V780', '#ffd9a6', 8),
      extras:
        path('M188 186 C184 84 416 84 412 186 Q300 146 188 186 Z', '#2f3f4f') +
        path('M186 182 Q300 140 414 182 L440 204 Q300 160 180 204 Z', '#22303d'),
      smile: 14,
    },
  },
  mei: {
    behind: wall('#f5c6d6', '#db8fae'),
    person: {
      ...longHair,
      skin: '#f8d9be',
      shade: '#d3a081',
      hair: '#26202a',
      brows: '#26202a',
      hairBack: recolor(longHair.hairBack, '#54291a', '#1b161e'),
      hairFront: recolor(longHair.hairFront, '#a8654a', '#5a4d63'),
      clothes: jumper('#ffffff', '#f0e4ea') + apron('#7aa06a'),
      extras: [0, 72, 144, 216, 288]
        .map((turn) => ellipse(404, 150, 9, 17, '#f06f8f', `transform="rotate(${turn} 404 168)"`))
        .join('')
        .concat(ellipse(404, 168, 9, 9, '#ffe08a')),
      smile: 11,
    },
  },
  leo: {
    behind: wall('#7d6bb3', '#473d78'),
    person: {
      ...tousledHair,
      skin: '#efc19c',
      shade: '#b98460',
      hair: '#3c2c28',
      brows: '#33241f',
      hairBack: recolor(tousledHair.hairBack, '#a4763c', '#2d201d'),
      hairFront: recolor(tousledHair.hairFront, '#e6bf85', '#7a5f55'),
      clothes: jumper('#232733', '#3b4256'),
      extras:
        line('M196 250 C190 60 410 60 404 250', '#f2efe9', 13) +
        [194, 406].map((x) => rect(x - 18, 228, 36, 64, '#e05c5c', 'rx="16"')).join(''),
      smile: 9,
    },
  },
  dora: {
    behind: wall('#d9cfa6', '#b09a62'),
    person: {
      ...pinned,
      skin: '#eec5a6',
      shade: '#b98b6c',
      hair: '#cfcbd0',
      brows: '#a19ba5',
      hairBack: recolor(pinned.hairBack, '#22161b', '#b4afb7'),
      hairFront: path(
        'M300 90 C206 88 184 160 190 276 C200 236 214 206 236 182 C272 196 330 190 362 160 C386 190 400 236 410 276 C416 160 394 92 300 90 Z',
        'HAIR',
      ),
      clothes:
        jumper('#8a4f74', '#b77ba0') +
        [236, 262, 300, 338, 364]
          .map((x, index) => ellipse(x, 520 + [0, 18, 26, 18, 0][index]!, 9, 9, '#f7f2e8'))
          .join(''),
      extras: drawGlasses('#8a6a3c'),
      smile: 13,
    },
  },
  sam: {
    behind: wall('#9bd0ef', '#5b98cf'),
    person: {
      ...wavyHair,
      skin: '#8a5a3d',
      shade: '#573522',
      hair: '#20161a',
      brows: '#20161a',
      eyes: '#20161a',
      lips: '#8a4038',
      hairBack: recolor(wavyHair.hairBack, '#933e1d', '#150f12'),
      hairFront: path(
        'M300 84 C196 80 178 170 188 290 C198 250 206 222 224 196 C256 196 280 184 292 164 C318 192 360 198 378 196 C394 222 402 250 412 290 C422 170 404 88 300 84 Z',
        'HAIR',
      ),
      clothes: jumper('#f0c14b', '#d99a2b'),
      extras: [206, 394].map((x) => ellipse(x, 304, 9, 9, '#f2d16b')).join(''),
      smile: 16,
    },
  },
};
