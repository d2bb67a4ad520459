/*
 * Draws reusable scenery as SVG markup. Every layer is a function of the canvas size, either ready
 * to use or returned by a factory that fixes its colours and position, and combineLayers joins
 * several into one. Positions are mostly fractions of the width or height, so a layer adapts to
 * square and tall canvases. Layers that look random create a seeded generator on each call, so the
 * same size gives the same layout again. Adding, removing or reordering a random() call changes
 * everything drawn after it.
 */
import {
  createGradient,
  createSeededRandomGenerator,
  ellipse,
  group,
  line,
  path,
  rect,
} from './shapes';

export type SceneRenderer = (width: number, height: number) => string;

/**
 * The gradient is made on each render, not once in the factory, so its id stays unique even when a
 * sky is drawn for several pictures. The rectangle is opaque with plain colours, so this belongs
 * at the bottom of the stack.
 */
export function createSky(colors: string[]): SceneRenderer {
  return (width, height) => {
    const { definition, fill } = createGradient(colors);
    return `<defs>${definition}</defs>${rect(0, 0, width, height, fill)}`;
  };
}

/**
 * x and y are fractions of the canvas, and radius is a fraction of its shorter side, which keeps
 * the glow round: 0.7 gives 448 at 640 by 640 and 546 at 780 by 1688. The part after the slash is
 * read by createGradient as opacity, so the light fades to nothing at the edge.
 */
export function createGlow(x: number, y: number, radius: number, color: string): SceneRenderer {
  return (width, height) => {
    const { definition, fill } = createGradient([`${color}/0.85`, `${color}/0`], 'radial');
    const size = radius * Math.min(width, height);
    return `<defs>${definition}</defs>${ellipse(x * width, y * height, size, size, fill)}`;
  };
}

/**
 * The first layer is the furthest back, as SVG paints in document order. Without arguments the
 * result is an empty string.
 */
export const combineLayers =
  (...draws: SceneRenderer[]): SceneRenderer =>
  (width, height) =>
    draws.map((draw) => draw(width, height)).join('');

/**
 * The leaf's base is at the origin and its tip 110 above it, so it turns around its base, which
 * ends up at (x, y). A rotation of 0 points up, and 180 hangs straight down.
 */
export const drawLeaf = (x: number, y: number, size: number, rotation: number, color: string) =>
  group(
    path('M0 0 C-26 -30 -24 -78 0 -110 C24 -78 26 -30 0 0 Z', color) +
      line('M0 -4 L0 -92', '#ffffff', 2, 'opacity="0.25"'),
    `transform="translate(${x} ${y}) rotate(${rotation}) scale(${size})"`,
  );

/** Plants that hang from the top and grow at the sides. */
export const drawLeaves: SceneRenderer = (width, height) => {
  const random = createSeededRandomGenerator(7);
  const colors = ['#3f7a57', '#5a9a6c', '#7cb685', '#2f6247'];
  return Array.from({ length: 46 }, (_, index) => {
    // Even leaves keep to the left fifth of the width and odd ones to the right fifth, which
    // leaves the middle free for the person. This draws a random number even for top leaves that
    // do not use it.
    const side = index % 2 === 0 ? random() * 0.2 : 1 - random() * 0.2;
    const isTop = index % 5 === 0;
    // Top leaves start just above the canvas and turn 150 to 210 degrees, so they hang down; the
    // others lean at most 60 degrees from upright. The square root makes leaves grow more slowly
    // than the canvas: at height 1688 they are about 1.62 times as large as at 640, not 2.64
    // times.
    return drawLeaf(
      (isTop ? random() : side) * width,
      isTop ? -10 : (0.12 + random() * 0.88) * height,
      (0.8 + random() * 0.9) * Math.sqrt(height / 640),
      isTop ? 150 + random() * 60 : random() * 120 - 60,
      colors[index % colors.length] ?? '',
    );
  }).join('');
};

/** Blurred lights of a city or a workshop. */
export const createLights =
  (colors: string[], count: number, from: number, to: number): SceneRenderer =>
  (width, height) => {
    // The seed depends on count alone, so two layers with equal counts get the same pattern,
    // whatever their colours. from and to bound the centres as fractions of the height: 0.3 and
    // 0.9 keep them out of the top 30 % and the bottom 10 %.
    const random = createSeededRandomGenerator(count * 31);
    return Array.from({ length: count }, (_, index) => {
      const size = (0.012 + random() * 0.04) * width;
      const y = (from + random() * (to - from)) * height;
      const color = colors[index % colors.length] ?? '';
      return ellipse(random() * width, y, size, size, color, `opacity="${0.16 + random() * 0.4}"`);
    }).join('');
  };

export const drawStars: SceneRenderer = (width, height) => {
  const random = createSeededRandomGenerator(99);
  return Array.from({ length: 150 }, () => {
    // Multiplying two random numbers favours small values, so large stars are rare. Two draws of
    // 0.5 give 0.8 + 0.25 * 4.5 = 1.925, while the limit is 5.3.
    const size = 0.8 + random() * random() * 4.5;
    return ellipse(
      random() * width,
      random() * height * 0.9,
      size,
      size,
      '#fff6dc',
      `opacity="${0.35 + random() * 0.6}"`,
    );
  }).join('');
};

/**
 * The planet is drawn around the origin and then placed in the upper right. The ring comes last
 * and so crosses in front of the disc.
 */
export const drawPlanet: SceneRenderer = (width, height) =>
  group(
    ellipse(0, 0, 74, 74, '#f0a27d') +
      path(
        'M-74 0 C-50 30 50 30 74 0 C70 50 30 74 0 74 C-30 74 -70 50 -74 0 Z',
        '#d67c62',
        'opacity="0.6"',
      ) +
      line('M-118 26 C-60 62 60 36 118 -26', '#ffe3c2', 9),
    `transform="translate(${width * 0.8} ${height * 0.2}) scale(${width / 760})"`,
  );

export const drawSkyline: SceneRenderer = (width, height) => {
  const random = createSeededRandomGenerator(21);
  const step = width / 9;
  return Array.from({ length: 10 }, (_, index) => {
    const top = height * (0.42 + random() * 0.2);
    // Windows fall on a grid of three columns and nine rows, 30 apart. Several may hit the same
    // cell; they then overlap and look brighter. The lowest ends 272 below the roof.
    const windows = Array.from({ length: 9 }, () =>
      rect(
        index * step + 8 + Math.floor(random() * 3) * (step / 3.4),
        top + 18 + Math.floor(random() * 9) * 30,
        step / 6,
        14,
        '#ffd48a',
        `opacity="${0.35 + random() * 0.5}"`,
      ),
    ).join('');
    return rect(index * step, top, step - 4, height - top, '#1a2038') + windows;
  }).join('');
};

export const drawShelves: SceneRenderer = (width, height) =>
  [0.2, 0.42, 0.64]
    .map((y, row) => {
      // Each shelf has its own seed, so the rows differ from each other but stay the same on every
      // run.
      const random = createSeededRandomGenerator(40 + row);
      const loaves = Array.from({ length: 6 }, (_, index) => {
        const x = width * (0.07 + index * 0.175);
        // A loaf reaches 0.16 of its size below the shelf line. At a width of 780 that is at most
        // 9, which stays within the board, 14 high, that is painted over it.
        const size = width * (0.05 + random() * 0.022);
        const color = ['#d98b4a', '#c8743a', '#e7a861'][Math.floor(random() * 3)] ?? '';
        return (
          ellipse(x, y * height - size * 0.5, size * 1.25, size * 0.66, color) +
          line(
            `M${x - size * 0.5} ${y * height - size * 0.9} l${size * 0.3} ${size * 0.5} M${x} ${y * height - size} l${size * 0.3} ${size * 0.5}`,
            '#fbe2bd',
            4,
          )
        );
      }).join('');
      return loaves + rect(0, y * height, width, 14, '#b97f55', 'opacity="0.85"');
    })
    .join('');

export const drawHarbour: SceneRenderer = (width, height) => {
  const sea = height * 0.58;
  // The boat's origin is the middle of its deck, so the hull hangs below that point and the mast
  // rises from it. Placing it at sea + 6 sets the hull in front of the water. The layer paints no
  // sky, so one is needed underneath.
  const boat = (x: number, size: number, color: string) =>
    group(
      path('M-60 0 L60 0 L42 30 L-44 30 Z', color) +
        line('M0 0 L0 -120', '#6a4a38', 5) +
        path('M6 -112 L52 -14 L6 -14 Z', '#fff8ea') +
        path('M-6 -96 L-38 -14 L-6 -14 Z', '#f4dfc0'),
      `transform="translate(${x} ${sea + 6}) scale(${size})"`,
    );
  const waves = Array.from({ length: 9 }, (_, index) => {
    // The gaps grow with the square of the index, at 34, 40, 58 and so on to 418 below the
    // horizon, so the waves seem to come nearer. The remainder in the next line scatters them
    // sideways without a random generator.
    const y = sea + 34 + index * index * 6;
    return line(`M${(index * 137) % width} ${y} q30 -10 60 0 t60 0`, '#ffffff', 4, 'opacity="0.3"');
  }).join('');
  return (
    rect(0, sea, width, height - sea, '#4f93a8') +
    boat(width * 0.13, width / 700, '#d9604c') +
    boat(width * 0.87, width / 820, '#2f5d73') +
    waves
  );
};

export const drawClouds: SceneRenderer = (width, height) => {
  const random = createSeededRandomGenerator(5);
  return Array.from({ length: 9 }, () => {
    const size = (0.1 + random() * 0.12) * width;
    const x = random() * width;
    const y = (0.12 + random() * 0.75) * height;
    // The opacity is set on the group, not on each ellipse, so the three merge into one even
    // shape. Set on each of them, the overlaps would show as brighter patches.
    return group(
      ellipse(x, y, size, size * 0.34, '#ffffff') +
        ellipse(x - size * 0.4, y - size * 0.16, size * 0.44, size * 0.32, '#ffffff') +
        ellipse(x + size * 0.3, y - size * 0.22, size * 0.5, size * 0.38, '#ffffff'),
      `opacity="${0.3 + random() * 0.45}"`,
    );
  }).join('');
};

export const drawAirship: SceneRenderer = (width, height) =>
  group(
    ellipse(0, 0, 150, 56, '#b65a3a') +
      path('M-150 0 C-90 34 90 34 150 0 C120 66 -120 66 -150 0 Z', '#8c3f27', 'opacity="0.7"') +
      line('M-70 -48 Q-86 0 -70 48 M0 -56 V56 M70 -48 Q86 0 70 48', '#e8a273', 4) +
      path('M-150 0 L-196 -38 L-190 38 Z', '#8c3f27') +
      path('M-52 66 H52 L40 96 H-40 Z', '#5b3a26'),
    `transform="translate(${width * 0.77} ${height * 0.16}) scale(${width / 1350})"`,
  );

export const drawClocks: SceneRenderer = (width, height) => {
  const random = createSeededRandomGenerator(12);
  const faces = ['#fdf3dd', '#f4e2c0', '#e9d2a6'];
  const across = 4;
  const size = width / across;
  // The cells are square, and the row count is rounded up so that the wall is covered to the
  // bottom. At 780 by 1688 a cell is 195 wide, which gives 9 rows and 36 clocks, the last row
  // partly cut off.
  return Array.from({ length: across * Math.ceil(height / size) }, (_, index) => {
    const x = ((index % across) + 0.5) * size;
    const y = (Math.floor(index / across) + 0.5) * size;
    // The radius is at most 0.4 of the cell, and half the rim adds 0.02, so neighbouring clocks
    // cannot touch.
    const radius = size * (0.24 + random() * 0.16);
    // Each call draws a new random angle, so the order of the two calls below is part of the fixed
    // layout. length is a fraction of the radius, which keeps the hands inside the face.
    const hand = (length: number, weight: number) => {
      const angle = random() * Math.PI * 2;
      return line(
        `M${x} ${y} l${Math.cos(angle) * radius * length} ${Math.sin(angle) * radius * length}`,
        '#4b3426',
        weight,
      );
    };
    return (
      `<circle cx="${x}" cy="${y}" r="${radius}" fill="${faces[index % 3]}" stroke="#8a5f36" stroke-width="${size * 0.04}"/>` +
      hand(0.5, 7) +
      hand(0.74, 4)
    );
  }).join('');
};

/** A wall of books, row by row. */
export const drawBooks: SceneRenderer = (width, height) => {
  const colors = ['#8c4b3a', '#c9a15f', '#3f5d63', '#7a6a4f', '#a8573f', '#51604a'];
  const step = width / 22;
  return [0.3, 0.62, 0.94]
    .map((y, row) => {
      const spines = Array.from({ length: 22 }, (_, index) => {
        // Heights come from arithmetic instead of a generator. Book 3 of the first row gets 21 % 5
        // = 1, so 0.188 of the height. The tallest is 0.242, less than the 0.32 between two
        // shelves, so no book reaches the shelf above.
        const tall = height * (0.17 + ((index * 7 + row * 5) % 5) * 0.018);
        // Steps of 5 through 6 colours visit each colour before one repeats, so neighbours always
        // differ. Adding row makes each shelf start with another colour.
        const color = colors[(index * 5 + row) % colors.length] ?? '';
        return rect(index * step + 2, y * height - tall, step - 4, tall, color, 'rx="2"');
      }).join('');
      return spines + rect(0, y * height, width, 12, '#4a3022');
    })
    .join('');
};
