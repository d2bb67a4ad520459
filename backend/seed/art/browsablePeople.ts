import type { PersonDrawing } from './bust';
import { drawFold, drawGlasses, drawShoulders, people } from './people';
import { drawCup, drawPot, table } from './places';
import type { Surroundings } from './places';
import {
  combineLayers,
  createGlow,
  createLights,
  createSky,
  drawBooks,
  drawHarbour,
  drawLeaves,
  drawPlanet,
  drawSkyline,
  drawStars,
} from './scenery';
import type { SceneRenderer } from './scenery';
import { ellipse, group, line, path, rect } from './shapes';

const longHair = people.noa!;
const pinnedHair = people.mika!;
const shortHair = people.elias!;
const tousledHair = people.theo!;
const bobHair = people.kit!;

const recolor = (person: PersonDrawing, colors: Record<string, string>): string =>
  Object.entries(colors).reduce(
    (drawing, [from, to]) => drawing.replaceAll(from, to),
    person.hairBack,
  );

/** A peaked cap with a gold band. */
const cap =
  path('M182 170 C172 84 236 44 300 44 C364 44 428 84 418 170 Q300 118 182 170 Z', '#27345c') +
  path('M182 172 Q300 120 418 172 L414 138 Q300 90 186 138 Z', '#e2b04f') +
  path('M196 182 C230 140 370 140 404 182 Q300 158 196 182 Z', '#141b33');

const fedora =
  path('M206 160 C196 76 246 48 300 66 C354 48 404 76 394 160 Z', '#5a4a3a') +
  path('M206 160 Q300 136 394 160 L396 132 Q300 108 204 132 Z', '#2e241b') +
  path('M130 168 C200 132 400 132 470 168 C400 196 200 196 130 168 Z', '#6b5846');

/** The window of a train at night, between two curtains. */
const compartment: SceneRenderer = (width, height) =>
  [0.04, 0.96]
    .map((x) => rect(x * width - width * 0.09, 0, width * 0.18, height, '#7c2f3d', 'rx="30"'))
    .join('') + rect(0, height * 0.03, width, 14, '#c99a55');

/** A folded curtain, lit from below. */
const curtain: SceneRenderer = (width, height) =>
  Array.from({ length: 13 }, (_, index) =>
    rect(
      (index * width) / 13,
      0,
      width / 13 + 2,
      height,
      ['#8e2336', '#a92f42', '#74182b'][index % 3] ?? '',
    ),
  ).join('');

const keys: SceneRenderer = (width, height) => {
  const step = width / 9;
  return group(
    Array.from({ length: 9 }, (_, index) => {
      const white = rect(index * step + 2, height * 0.5, step - 4, height, '#f6efe2', 'rx="8"');
      return index % 7 === 2 || index % 7 === 6
        ? white
        : white +
            rect(
              index * step + step * 0.7,
              height * 0.5,
              step * 0.6,
              height * 0.24,
              '#2b211c',
              'rx="6"',
            );
    }).join(''),
    'opacity="0.75"',
  );
};

const freckles = [246, 260, 336, 350]
  .map((x, index) => ellipse(x, 300 + (index % 2) * 7, 3.5, 3.5, '#b5744f'))
  .join('');

const onTable = (color: string, thing: string): SceneRenderer =>
  table(color, (width, top) => drawCup(width * 0.2, top, thing));

/** Roles that users find while browsing, each with a place that suits them. */
export const browsablePeople: Record<string, { person: PersonDrawing; place: Surroundings }> = {
  iris: {
    person: {
      ...longHair,
      skin: '#e9b994',
      shade: '#b07a58',
      hair: '#2b2030',
      brows: '#2b2030',
      hairBack: recolor(longHair, { '#54291a': '#1f1724' }),
      clothes:
        drawShoulders('#27345c') +
        path('M236 468 L300 560 L364 468 L384 492 L300 610 L216 492 Z', '#f3efe6') +
        path('M262 500 L300 524 L338 500 L332 548 L300 530 L268 548 Z', '#c2434f') +
        [620, 670, 720].map((y) => ellipse(300, y, 9, 9, '#e2b04f')).join(''),
      extras: cap,
      smile: 9,
    },
    place: {
      behind: combineLayers(
        createSky(['#0f1733', '#26345f', '#5c4a76']),
        createLights(['#ffd48a', '#9fc1ff', '#ff9f8a'], 30, 0.3, 0.8),
        compartment,
      ),
      before: onTable('#5b3a2c', '#e9e2d4'),
    },
  },
  selma: {
    person: {
      ...pinnedHair,
      skin: '#e8b48e',
      shade: '#b5795a',
      hair: '#a8603a',
      brows: '#7c4428',
      eyes: '#2f4a4a',
      hairBack: recolor(pinnedHair, { '#22161b': '#8a4b2b' }),
      hairFront: path(
        'M300 90 C206 88 184 160 190 276 C200 250 204 226 212 206 C240 212 270 196 290 168 C316 196 356 210 390 206 C396 226 400 250 410 276 C416 160 394 92 300 90 Z',
        'HAIR',
      ),
      clothes:
        drawShoulders('#f1ece0') +
        [540, 590, 640, 690, 740]
          .map((y) =>
            line(
              `M${96 - (y - 540) / 4} ${y + 20} Q300 ${y + 60} ${504 + (y - 540) / 4} ${y + 20}`,
              '#3c6e8f',
              15,
            ),
          )
          .join(''),
      extras: freckles,
      smile: 17,
    },
    place: {
      behind: combineLayers(
        createSky(['#f7c59a', '#f6dcc0', '#9cc7d1']),
        createGlow(0.3, 0.3, 0.5, '#fff1c9'),
        drawHarbour,
      ),
      before: onTable('#8a6244', '#c9543f'),
    },
  },
  tobi: {
    person: {
      skin: '#cfdbe2',
      shade: '#7f97a6',
      hair: '#e98d6b',
      brows: '#5d7482',
      eyes: '#17567a',
      lips: '#5d7482',
      hairBack: line('M300 110 V36', '#7f97a6', 10) + ellipse(300, 28, 18, 18, '#ffd166'),
      hairFront:
        path('M202 214 C196 130 244 92 300 92 C356 92 404 130 398 214 Q300 166 202 214 Z', 'HAIR') +
        [194, 406].map((x) => rect(x - 15, 226, 30, 70, '#e98d6b', 'rx="12"')).join(''),
      clothes:
        drawShoulders('#a9bcc7') +
        rect(214, 580, 172, 110, '#f4efe2', 'rx="14"') +
        [610, 636, 662].map((y) => line(`M236 ${y} H364`, '#9db0bb', 6)).join(''),
      extras: [260, 341]
        .map(
          (x) =>
            `<circle cx="${x}" cy="256" r="30" fill="none" stroke="#5d7482" stroke-width="6"/>`,
        )
        .join(''),
      smile: 13,
    },
    place: {
      behind: combineLayers(
        createSky(['#6a4a34', '#8c6546', '#4c3022']),
        drawBooks,
        createGlow(0.6, 0.3, 0.7, '#ffd595'),
      ),
      before: onTable('#5a3b28', '#6fa7a0'),
    },
  },
  marlow: {
    person: {
      ...shortHair,
      skin: '#e6b592',
      shade: '#a9745a',
      hair: '#6e6259',
      brows: '#4d443d',
      hairBack: recolor(shortHair, { '#16141a': '#574d46' }),
      clothes:
        drawShoulders('#a98a5e') +
        path(
          'M236 468 L300 600 L364 468 L440 512 L344 690 L300 640 L256 690 L160 512 Z',
          '#8d7048',
        ) +
        path('M262 480 L300 552 L338 480 L326 590 L274 590 Z', '#ece4d3') +
        path('M290 520 H310 L316 600 L300 620 L284 600 Z', '#6d2f35'),
      extras:
        fedora +
        path(
          'M250 322 C272 306 292 312 300 318 C308 312 328 306 350 322 C328 332 310 328 300 324 C290 328 272 332 250 322 Z',
          '#4d443d',
        ),
      smile: 5,
    },
    place: {
      behind: combineLayers(
        createSky(['#34404f', '#73727c', '#d6a47c']),
        drawSkyline,
        createGlow(0.25, 0.25, 0.5, '#ffe2b0'),
      ),
      before: onTable('#4a3529', '#efe6d6'),
    },
  },
  lena: {
    person: {
      ...pinnedHair,
      skin: '#f6d2b6',
      shade: '#cf9676',
      hair: '#e0b460',
      brows: '#a67c36',
      eyes: '#3b5568',
      hairBack: recolor(pinnedHair, { '#22161b': '#c39643' }),
      hairFront: path(
        'M300 90 C206 88 184 160 190 276 C200 236 214 206 236 182 C272 196 330 190 362 160 C386 190 400 236 410 276 C416 160 394 92 300 90 Z',
        'HAIR',
      ),
      clothes:
        drawShoulders('#4fa39b') +
        path('M236 468 L300 566 L364 468 L384 490 L300 616 L216 490 Z', '#e8f4f1') +
        rect(382, 600, 62, 44, '#ffffff', 'rx="6"') +
        line('M394 616 H432 M394 630 H420', '#4fa39b', 5),
      extras: '',
      smile: 13,
    },
    place: {
      behind: combineLayers(
        createSky(['#12303f', '#1f5560', '#5d9a92']),
        createLights(['#fff1c4', '#a9f0dc', '#ffffff'], 22, 0.05, 0.7),
        createGlow(0.7, 0.25, 0.5, '#bff0df'),
      ),
      before: onTable('#dbe7e3', '#f08a7d'),
    },
  },
  oskar: {
    person: {
      ...tousledHair,
      skin: '#eec19d',
      shade: '#b88361',
      hair: '#5a4034',
      brows: '#4a342a',
      eyes: '#33261f',
      hairBack: recolor(tousledHair, { '#a4763c': '#46312a' }),
      clothes:
        drawShoulders('#8a5a44') +
        path('M236 468 L300 600 L364 468 L388 490 L316 780 L284 780 L212 490 Z', '#f2ead9') +
        drawFold('M128 640 Q150 700 146 780') +
        drawFold('M470 640 Q450 700 456 780'),
      extras: drawGlasses('#3c2a22'),
      smile: 8,
    },
    place: {
      behind: combineLayers(
        createSky(['#3d2a35', '#7a4f4a', '#c98a62']),
        keys,
        createGlow(0.5, 0.25, 0.7, '#ffd9a0'),
      ),
      before: onTable('#2e201c', '#e6c27a'),
    },
  },
  vega: {
    person: {
      ...bobHair,
      skin: '#b9805c',
      shade: '#7c4f36',
      hair: '#7fd1b0',
      brows: '#3f7f69',
      eyes: '#23403a',
      hairBack: recolor(bobHair, { '#9382c6': '#58a98a' }),
      clothes:
        drawShoulders('#f1f4f6') +
        path('M190 480 C230 450 370 450 410 480 C420 540 180 540 190 480 Z', '#f0a35e') +
        `<circle cx="410" cy="630" r="30" fill="#7fd1b0"/>` +
        path('M410 648 C396 632 398 616 410 608 C422 616 424 632 410 648 Z', '#f1f4f6'),
      extras: '',
      smile: 16,
    },
    place: {
      behind: combineLayers(
        createSky(['#0c1430', '#1c3357', '#2f6a6a']),
        drawStars,
        drawPlanet,
        drawLeaves,
      ),
      before: table('#3b4a55', (width, top) => drawPot(width * 0.82, top)),
    },
  },
  finn: {
    person: {
      ...shortHair,
      skin: '#dfe6ee',
      shade: '#93a6bd',
      hair: '#f2f5f8',
      brows: '#9fb0c2',
      eyes: '#3c5675',
      lips: '#8c9fb8',
      hairBack: recolor(shortHair, { '#16141a': '#ccd6e0' }),
      clothes:
        drawShoulders('#41506b') +
        path('M236 468 L300 570 L364 468 L430 520 L330 780 L270 780 L170 520 Z', '#33405a') +
        path('M250 470 C270 520 330 520 350 470 L362 560 Q300 640 238 560 Z', '#eef3f8') +
        line('M262 520 Q300 552 338 520 M256 552 Q300 590 344 552', '#c2cfdd', 5),
      extras: '',
      smile: 14,
    },
    place: {
      behind: combineLayers(curtain, createGlow(0.5, 0.35, 0.8, '#ffd7a8')),
      before: combineLayers(
        (width, height) => rect(0, height * 0.67, width, height * 0.33, '#3a2420'),
        (width, height) =>
          [0.1, 0.37, 0.63, 0.9]
            .map((x) => ellipse(x * width, height * 0.67, 34, 20, '#ffe3ae'))
            .join(''),
      ),
    },
  },
};
