import { drawLeaf, drawStars } from './scenery';
import {
  createGradient,
  createSeededRandomGenerator,
  ellipse,
  group,
  line,
  path,
  rect,
} from './shapes';

/*
 * Backgrounds for the chat with the role Noa: a greenhouse, seen from inside and from outside. The
 * drawings fit a phone's screen with 390 by 844 points.
 */

const fill = (colors: string[], draw: (color: string) => string, kind?: 'radial') => {
  const { definition, fill: color } = createGradient(colors, kind);
  return `<defs>${definition}</defs>${draw(color)}`;
};

const shine = (x: number, y: number, radius: number, color: string) =>
  fill(
    [color, `${color.split('/')[0]}/0`],
    (glow) => ellipse(x, y, radius, radius, glow),
    'radial',
  );

const moon = (x: number, y: number, radius: number) =>
  shine(x, y, radius * 3.2, '#fff3d6/0.5') +
  ellipse(x, y, radius, radius, '#fff1d2') +
  ellipse(x - radius * 0.3, y - radius * 0.2, radius * 0.18, radius * 0.18, '#f3ddb4') +
  ellipse(x + radius * 0.28, y + radius * 0.3, radius * 0.13, radius * 0.13, '#f3ddb4') +
  ellipse(x + radius * 0.32, y - radius * 0.32, radius * 0.09, radius * 0.09, '#f3ddb4');

const bulb = ([x, y]: [number, number]) =>
  shine(x, y, 28, '#ffdf9a/0.75') +
  line(`M${x} ${y - 11} v5`, '#3b2f3a', 3) +
  ellipse(x, y, 6.5, 6.5, '#ffe9b0') +
  ellipse(x - 2, y - 2, 2, 2, '#ffffff');

const greens = ['#2f6447', '#3f7d57', '#5c9c6d', '#3f7d57', '#2f6447'];

/** A fan of leaves. The lightest leaf is in front. */
const drawFan = (x: number, y: number, size: number) =>
  greens
    .map((color, index) =>
      drawLeaf(x, y, size * (1 - Math.abs(index - 2) * 0.1), index * 27 - 54, color),
    )
    .join('') + drawLeaf(x, y, size * 0.58, 8, '#7db585');

const flowerpot = (x: number, top: number, width: number, [body, rim]: [string, string]) =>
  path(
    `M${x - width / 2} ${top} h${width} l${-width * 0.12} ${width * 0.82} h${-width * 0.76} Z`,
    body,
  ) + rect(x - width * 0.54, top - 5, width * 1.08, 13, rim, 'rx="4"');

const wateringCan = group(
  path('M176 636 h56 a6 6 0 0 1 6 6 l5 36 h-78 l5 -36 a6 6 0 0 1 6 -6 Z', '#e58b73') +
    path('M180 640 h18 l-4 38 h-20 Z', '#f2a98f') +
    path('M240 664 l28 -34 l8 6 l-30 42 Z', '#cf735c') +
    line('M262 626 l20 14', '#f2a98f', 7) +
    line('M178 640 c-22 -30 40 -44 52 -4', '#cf735c', 6),
);

const asScreen = (content: string) => group(content, 'transform="scale(2)"');

const arch = 'M30 700 V270 C30 150 104 86 195 86 S360 150 360 270 V700';

/** An arched window at dusk, with plants in front of it. */
const window = asScreen(
  fill(['#28445a', '#5f6c8a', '#d79a97', '#f7c9a0'], (sky) => rect(0, 0, 390, 740, sky)) +
    moon(262, 236, 38) +
    path('M0 560 C50 520 96 514 150 536 S242 544 278 522 S352 504 390 528 V700 H0 Z', '#8e7388') +
    path('M0 600 C60 574 108 582 166 600 S306 610 390 576 V720 H0 Z', '#5e6a6a') +
    line(arch, '#f3e7d6', 9) +
    line('M195 86 V700 M30 392 H360', '#f3e7d6', 6) +
    path('M0 0 H390 V844 H360 V270 C360 150 286 86 195 86 S30 150 30 270 V844 H0 Z', '#35505a') +
    line('M-6 96 C70 176 150 180 196 150 S320 110 398 158', '#2b2430', 2.5) +
    (
      [
        [42, 146],
        [112, 178],
        [186, 168],
        [262, 138],
        [338, 148],
      ] as [number, number][]
    )
      .map(bulb)
      .join('') +
    [150, 172, 190]
      .map((rotation, index) =>
        drawLeaf(index * 30 - 4, 50 - index * 24, 1.1, rotation, greens[index]!),
      )
      .join('') +
    [176, 192, 214]
      .map((rotation, index) =>
        drawLeaf(330 + index * 34, index * 26, 1.1, rotation, greens[index]!),
      )
      .join('') +
    fill(['#8a6550', '#5a4038'], (wood) => rect(0, 676, 390, 168, wood)) +
    rect(0, 676, 390, 9, '#b08c74') +
    drawFan(84, 604, 1.75) +
    flowerpot(84, 604, 82, ['#c8754c', '#dc8c62']) +
    drawFan(314, 628, 1.05) +
    flowerpot(314, 628, 58, ['#e9dcc8', '#f6ecdc']) +
    wateringCan,
);

/** The greenhouse from outside, at night. */
const outside = (() => {
  const random = createSeededRandomGenerator(31);
  const fireflies = Array.from({ length: 14 }, () => {
    const [x, y] = [random() * 390, 420 + random() * 260];
    return shine(x, y, 12, '#ffe9a0/0.8') + ellipse(x, y, 1.8, 1.8, '#fff6d0');
  });
  const bars = [106, 150, 195, 240, 284].map((x) => `M${x} 360 V600`).join(' ');
  const bushes = Array.from({ length: 13 }, (_, index) =>
    drawFan(index * 33 - 4, 690 + (index % 3) * 22, 1 + (index % 4) * 0.14),
  );
  return asScreen(
    fill(['#10173a', '#2b3566', '#5b5a8c', '#a87f95'], (sky) => rect(0, 0, 390, 844, sky)) +
      group(drawStars(390, 560), 'opacity="0.85"') +
      moon(86, 164, 30) +
      path('M0 520 C70 470 130 500 200 486 S330 450 390 490 V844 H0 Z', '#2c3358') +
      shine(195, 470, 220, '#ffd890/0.6') +
      fill(['#ffe7ab', '#f6b877'], (light) => path('M62 360 L195 258 L328 360 V610 H62 Z', light)) +
      drawFan(120, 606, 1.25) +
      drawFan(268, 606, 1.4) +
      drawFan(196, 612, 0.8) +
      line(`M62 610 V360 L195 258 L328 360 V610 M62 360 H328 M62 470 H328 ${bars}`, '#3a4a57', 5) +
      line('M195 258 L150 360 M195 258 L240 360', '#3a4a57', 4) +
      ellipse(195, 246, 6, 6, '#3a4a57') +
      path('M160 610 H230 L300 844 H90 Z', '#d9a878', 'opacity="0.55"') +
      rect(0, 640, 390, 204, '#1c2a35', 'opacity="0.35"') +
      bushes.filter((_, index) => index < 4 || index > 8).join('') +
      fireflies.join(''),
  );
})();

export const greenhouse = { window, outside };
