import type { PersonDrawing } from './bust';
import { drawFold, drawGlasses, drawShoulders, people } from './people';
import {
  combineLayers,
  createGlow,
  createLights,
  createSky,
  drawBooks,
  drawClouds,
  drawHarbour,
  drawSkyline,
} from './scenery';
import type { SceneRenderer } from './scenery';
import { ellipse, group, line, path, rect } from './shapes';

const bridge: SceneRenderer = (width, height) => {
  const deck = height * 0.74;
  const cables = Array.from({ length: 13 }, (_, index) =>
    line(`M${width * 0.2} ${height * 0.12} L${(width * index) / 12} ${deck}`, '#dfe6ee', 3),
  ).join('');
  return (
    group(cables, 'opacity="0.55"') +
    rect(width * 0.2 - 11, height * 0.1, 22, height * 0.9, '#65758a') +
    rect(0, deck, width, 18, '#4c5a6d')
  );
};

/** Coloured squares, as in an old video game. */
const blocks: SceneRenderer = (width, height) =>
  Array.from({ length: 26 }, (_, index) => {
    const size = width / 12;
    const color = ['#7be0b0', '#ffd166', '#ef7f8f'][index % 3] ?? '';
    const x = ((index * 5) % 12) * size;
    const y = ((index * 7) % 11) * (height / 11);
    return rect(x, y, size - 5, size - 5, color, `rx="4" opacity="${0.25 + (index % 4) * 0.14}"`);
  }).join('');

const shortHair = people.elias!;
const tousledHair = people.theo!;

/** The avatars of the app's built-in roles, by role id. The app loads them from the server. */
export const builtInRoles: Record<string, { behind: SceneRenderer; person: PersonDrawing }> = {
  ai_105: {
    behind: combineLayers(
      createSky(['#5b3b2a', '#82573a', '#4c3022']),
      drawBooks,
      createGlow(0.3, 0.3, 0.7, '#ffd595'),
    ),
    person: {
      ...tousledHair,
      hair: '#3a2a24',
      hairBack: tousledHair.hairBack.replaceAll('#a4763c', '#2c1f1a'),
      brows: '#32241f',
      eyes: '#2b1d17',
      clothes:
        drawShoulders('#6a7a63') +
        path('M236 468 L300 560 L364 468 L392 500 L300 640 L208 500 Z', '#f1e7d3') +
        drawFold('M128 640 Q150 700 146 780') +
        drawFold('M470 640 Q450 700 456 780'),
      extras: drawGlasses('#7a5a38'),
      smile: 8,
    },
  },
  ai_106: {
    behind: combineLayers(
      createSky(['#2a1846', '#7b2f6b', '#f0785a']),
      createLights(['#ffd166', '#ff8fab', '#8fd3ff'], 30, 0.05, 0.95),
    ),
    person: {
      ...tousledHair,
      skin: '#f3cda9',
      shade: '#c98d69',
      hair: '#e8a23d',
      hairBack: tousledHair.hairBack.replaceAll('#a4763c', '#bd7a24'),
      brows: '#8b5a1d',
      eyes: '#3a2417',
      clothes:
        drawShoulders('#1f2430') +
        path('M236 468 Q300 548 364 468 L378 488 Q300 584 222 488 Z', '#f6f2ea') +
        line('M150 560 L420 780', '#c2543d', 26) +
        line('M150 560 L420 780', '#f2b33d', 6),
      extras: [207, 393].map((x) => ellipse(x, 292, 6, 6, '#e9edf2')).join(''),
      smile: 17,
    },
  },
  ai_107: {
    behind: combineLayers(createSky(['#8fb7cf', '#d7e3df', '#f2cfa0']), drawClouds, drawHarbour),
    person: {
      ...shortHair,
      skin: '#d7a47c',
      shade: '#96653f',
      clothes:
        drawShoulders('#7b7a4f') +
        path('M236 468 L300 560 L364 468 L384 492 L300 610 L216 492 Z', '#e6dcc6') +
        line('M196 512 C230 640 370 640 404 512', '#2a2a2e', 12) +
        rect(244, 612, 112, 74, '#2a2a2e', 'rx="12"') +
        ellipse(300, 650, 27, 27, '#5a6470') +
        ellipse(300, 650, 15, 15, '#8fb7cf'),
      smile: 8,
    },
  },
  ai_108: {
    behind: combineLayers(
      createSky(['#1d2b4a', '#2f4d74', '#3d7a86']),
      blocks,
      createGlow(0.5, 0.35, 0.6, '#9fe8d0'),
    ),
    person: {
      ...shortHair,
      skin: '#f1c7a3',
      shade: '#c08a66',
      hair: '#2b2f3c',
      hairBack: shortHair.hairBack.replaceAll('#16141a', '#1f222c'),
      clothes:
        drawShoulders('#3f9c86') +
        path('M190 480 C230 450 370 450 410 480 C420 540 180 540 190 480 Z', '#2f7a69') +
        line('M268 536 V640 M332 536 V620', '#e9f5ef', 8),
      extras: drawGlasses('#20242e'),
      smile: 15,
    },
  },
  ai_109: {
    behind: combineLayers(
      createSky(['#2f3a4d', '#6b7c93', '#e0a98a']),
      drawSkyline,
      bridge,
      createGlow(0.75, 0.3, 0.5, '#ffd9bd'),
    ),
    person: {
      ...shortHair,
      skin: '#eec3a1',
      shade: '#b98664',
      hair: '#17181d',
      clothes:
        drawShoulders('#2c3442') +
        path('M236 468 Q300 530 364 468 L400 510 L330 780 L270 780 L200 510 Z', '#f4f5f7') +
        path('M286 548 H314 L326 700 L300 736 L274 700 Z', '#4f6b8a'),
      extras: '',
      smile: 3,
    },
  },
};
