/*
 * Describes, for each role name, the scenery behind the person and the things in front of them.
 * Backgrounds are stacked from the layer functions of scenery.ts, and foregrounds come from table,
 * which hands its callback the width and the height of the table top so that objects can stand on
 * it. Nothing is drawn while the module loads: each entry holds functions that return SVG markup
 * once they get a canvas size. Both the portraits code and the helpers here depend on paint order,
 * with later markup covering earlier markup.
 */
import {
  createSky,
  createGlow,
  combineLayers,
  drawLeaf,
  drawLeaves,
  createLights,
  drawStars,
  drawPlanet,
  drawSkyline,
  drawShelves,
  drawHarbour,
  drawClouds,
  drawAirship,
  drawClocks,
} from './scenery';
import type { SceneRenderer } from './scenery';
import { createGradient, ellipse, group, line, path, rect } from './shapes';

/** A role's surroundings: the room or sky behind them, and what is in front of them. */
export interface Surroundings {
  /**
   * Called with 640 by 640 for the square portrait and 780 by 1688 for the tall one, so it must
   * suit both shapes. It has to fill the canvas, because nothing is painted below it.
   */
  behind: SceneRenderer;
  before: SceneRenderer;
}

/**
 * Draws a table or railing in front of the role. `drawObjects` draws what stands on the table, such
 * as a cup.
 */
export const table =
  (color: string, drawObjects: (width: number, top: number) => string): SceneRenderer =>
  (width, height) => {
    // The table starts at 67 % of the height, about y = 1131 on a canvas 1688 high. The objects
    // are output first so that the table hides their lower edges, which may reach slightly below
    // top.
    const top = height * 0.67;
    // The gradient is created inside the renderer, so each call gets its own id. It is laid over
    // the plain colour at half opacity and darkens the table towards the bottom.
    const { definition, fill } = createGradient([color, '#00000088']);
    return (
      drawObjects(width, top) +
      rect(0, top, width, height - top, color) +
      `<defs>${definition}</defs>` +
      rect(0, top, width, height - top, fill, 'opacity="0.5"') +
      rect(0, top, width, 12, '#ffffff', 'opacity="0.25"')
    );
  };

/**
 * x is the middle of the cup and top is the table's edge. The body ends 2 below top, where the
 * table painted later covers it, so no gap shows. The two other strokes are the handle on the
 * right and the steam.
 */
export const drawCup = (x: number, top: number, color: string) =>
  path(`M${x - 50} ${top - 84} H${x + 50} L${x + 38} ${top + 2} H${x - 38} Z`, color) +
  line(`M${x + 48} ${top - 66} q40 4 28 34 q-8 18 -34 16`, color, 11) +
  line(
    `M${x - 16} ${top - 106} q-14 -20 0 -40 M${x + 16} ${top - 106} q14 -20 0 -40`,
    '#ffffff',
    6,
    'opacity="0.6"',
  );

/**
 * The leaves fan out from -46 to 50 degrees around one point, 8 below the rim. The pot is drawn
 * after them and hides their lower ends.
 */
export const drawPot = (x: number, top: number) =>
  [-46, -22, 4, 28, 50].map((turn) => drawLeaf(x, top - 76, 1.15, turn, '#5a9a6c')).join('') +
  path(`M${x - 56} ${top - 84} H${x + 56} L${x + 42} ${top + 2} H${x - 42} Z`, '#c8744d');

/**
 * The keys must equal the names of the people, because the portraits look a place up by name. In
 * the layers, order is depth: a glow listed after a layer shines over it, and one listed before
 * lies behind it.
 */
export const places: Record<string, Surroundings> = {
  noa: {
    behind: combineLayers(
      createSky(['#f7ecd2', '#cfe0c0', '#9cc3a2']),
      createGlow(0.3, 0.25, 0.7, '#fff6da'),
      drawLeaves,
    ),
    before: table(
      '#8a6a4c',
      (width, top) => drawPot(width * 0.16, top) + drawCup(width * 0.78, top, '#f3ead8'),
    ),
  },
  elias: {
    behind: combineLayers(
      createSky(['#171c38', '#33305e', '#8a4f6a']),
      drawSkyline,
      createLights(['#ffca7a', '#ff9f6b', '#a5b8ff'], 34, 0.3, 0.9),
      createGlow(0.5, 0.38, 0.55, '#e58f5e'),
    ),
    before: table('#231f33', (width, top) => {
      // The stand reaches up to top - 120 and the rounded head goes down to top - 112, so they
      // overlap by 8 and look joined. The head is drawn later and covers the end of the stand.
      const x = width * 0.8;
      return (
        line(`M${x} ${top} V${top - 120}`, '#8d93ad', 12) +
        rect(x - 36, top - 236, 72, 124, '#c9cddd', 'rx="36"') +
        line(
          `M${x - 34} ${top - 190} H${x + 34} M${x - 34} ${top - 160} H${x + 34}`,
          '#6a7090',
          6,
        ) +
        drawCup(width * 0.2, top, '#b65a48')
      );
    }),
  },
  mika: {
    behind: combineLayers(
      createSky(['#fff0d9', '#ffd9b3', '#f7b58c']),
      drawShelves,
      createGlow(0.5, 0.3, 0.6, '#fff7e4'),
    ),
    before: table('#c98f62', (width, top) => {
      // The icing's lower edge runs back from right to left in four arcs of 46, which is 184 and
      // so exactly the cake's width from +92 to -92. Changing the width means changing the arcs
      // too.
      const cake = width * 0.8;
      return (
        path(`M${cake - 92} ${top - 96} H${cake + 92} V${top - 6} H${cake - 92} Z`, '#fff4e6') +
        path(
          `M${cake - 92} ${top - 96} H${cake + 92} V${top - 66} q-23 24 -46 0 t-46 0 t-46 0 t-46 0 Z`,
          '#f08a7d',
        ) +
        ellipse(cake, top - 108, 15, 15, '#d43f4c') +
        drawCup(width * 0.2, top, '#7fb7a6')
      );
    }),
  },
  theo: {
    behind: combineLayers(
      createSky(['#bfe2ea', '#e8efdf', '#f8dcb6']),
      createGlow(0.7, 0.3, 0.5, '#fff3cf'),
      drawHarbour,
    ),
    before: table('#7b5a42', (width, top) => {
      // The head is a curve that starts and ends on the table. Its control points are 150 above
      // top, but the curve itself peaks at three quarters of that, 112.5. The ears, eyes and nose
      // are placed against this outline and are painted over it.
      const x = width * 0.19;
      return (
        path(
          `M${x - 76} ${top} C${x - 96} ${top - 150} ${x + 96} ${top - 150} ${x + 76} ${top} Z`,
          '#d8a66a',
        ) +
        path(
          `M${x - 66} ${top - 84} q-44 6 -30 76 q30 -6 44 -50 Z M${x + 66} ${top - 84} q44 6 30 76 q-30 -6 -44 -50 Z`,
          '#9c6d3b',
        ) +
        ellipse(x - 24, top - 62, 7, 9, '#2f2118') +
        ellipse(x + 24, top - 62, 7, 9, '#2f2118') +
        ellipse(x, top - 36, 14, 10, '#2f2118') +
        drawCup(width * 0.8, top, '#f1ebe0')
      );
    }),
  },
  kit: {
    behind: combineLayers(
      createSky(['#12133a', '#2f2a6b', '#8a5aa0']),
      drawStars,
      drawPlanet,
      createGlow(0.4, 0.4, 0.5, '#8f7ae0'),
    ),
    before: table('#211d45', (width, top) => {
      // The three legs meet at top - 70. The tube is drawn around its own origin, turned by -32
      // degrees, which lifts its right end, and only then moved into place; with the transform in
      // another order it would swing around the canvas corner.
      const x = width * 0.8;
      return (
        line(
          `M${x} ${top - 70} L${x - 54} ${top} M${x} ${top - 70} L${x + 54} ${top} M${x} ${top - 70} V${top}`,
          '#b9a7e6',
          9,
        ) +
        group(
          rect(-96, -26, 150, 52, '#e58a6b', 'rx="12"') +
            rect(46, -36, 62, 72, '#f4b59d', 'rx="12"'),
          `transform="translate(${x} ${top - 96}) rotate(-32)"`,
        ) +
        drawCup(width * 0.2, top, '#6c8fd6')
      );
    }),
  },
  ada: {
    behind: combineLayers(
      createSky(['#6fa9c9', '#c9dfe0', '#f8d7a8']),
      createGlow(0.25, 0.3, 0.6, '#fff0c9'),
      drawClouds,
      drawAirship,
    ),
    before: table('#6a4530', (width, top) => {
      // The posts are centred at 6 % and 94 % of the width, so x is a fraction here. The rope is
      // drawn over them: its control point is at top - 80, so it hangs to halfway between that and
      // its ends, top - 125.
      const posts = [0.06, 0.94].map((x) =>
        rect(width * x - 16, top - 190, 32, 190, '#7d5236', 'rx="8"'),
      );
      return (
        posts.join('') +
        line(`M0 ${top - 170} Q${width / 2} ${top - 80} ${width} ${top - 170}`, '#d9b27a', 14)
      );
    }),
  },
  wren: {
    behind: combineLayers(
      createSky(['#7a4f34', '#9a6a45', '#5f3d2a']),
      drawClocks,
      createGlow(0.5, 0.32, 0.7, '#ffcf8a'),
    ),
    before: table('#6b4430', (width, top) => {
      // The base is drawn first, and the face, centred at top - 116, covers its upper part. Both
      // hands start at that same centre, so the three must move together.
      const x = width * 0.82;
      return (
        path(
          `M${x - 60} ${top} L${x - 36} ${top - 110} H${x + 36} L${x + 60} ${top} Z`,
          '#a9803f',
        ) +
        `<circle cx="${x}" cy="${top - 116}" r="56" fill="#fdf3dd" stroke="#a9803f" stroke-width="12"/>` +
        line(`M${x} ${top - 116} V${top - 150} M${x} ${top - 116} l24 12`, '#4b3426', 7) +
        drawCup(width * 0.18, top, '#f3efe6')
      );
    }),
  },
};
