import { drawMochi, moodFaces } from './mochi';
import {
  createGradient,
  createSeededRandomGenerator,
  ellipse,
  group,
  line,
  path,
  rect,
} from './shapes';

function backdrop(width: number, height: number, colors: string[]): string {
  const { definition, fill } = createGradient(colors);
  const next = createSeededRandomGenerator(width + colors.length);
  const dots = Array.from({ length: 26 }, () => {
    const size = 10 + next() * 70;
    return ellipse(next() * width, next() * height, size, size, '#ffffff', 'opacity="0.09"');
  });
  return `<defs>${definition}</defs>${rect(0, 0, width, height, fill)}${dots.join('')}`;
}

export const studioAvatar =
  backdrop(640, 640, ['#ff9d76', '#e65c7b', '#7b4bb0']) +
  group(drawMochi(moodFaces.happy ?? ''), 'transform="translate(86 78) scale(1.3)"');

const INK = '#A2405F';
const stroke = (d: string) => line(d, INK, 26);
const eye = (x: number) => ellipse(x, 490, 36, 36, INK) + ellipse(x - 11, 477, 11, 11, '#ffffff');
const smile = stroke('M456 572q56 54 112 0');
const faces = {
  awake: eye(420) + eye(604) + smile,
  glad: stroke('M378 508q42-50 84 0M562 508q42-50 84 0') + smile,
  amazed: eye(420) + eye(604) + ellipse(512, 594, 24, 29, INK),
};

interface Bubble {
  center: [x: number, y: number];
  width: number;
  face: keyof typeof faces;
  fill?: string;
  /** Whether the bubble's tail is on the right. */
  isMirrored?: boolean;
}

function drawBubble({ center, width, face, fill, isMirrored }: Bubble): string {
  const white = createGradient(['#FFFFFF', '#FFFFFF', '#FFEDF2']);
  const body = path(
    'M512 250C354 250 226 359 226 493c0 77 42 146 108 186l-22 94c-3 15 13 26 26 18l100-62c24 5 48 8 74 8 158 0 286-110 286-244S670 250 512 250z',
    fill ?? white.fill,
  );
  const cheeks = [352, 672].map((x) => ellipse(x, 568, 42, 27, '#FF9CBE', 'opacity="0.5"'));
  return group(
    `<defs>${white.definition}</defs>` +
      group(body, isMirrored ? 'transform="translate(1024 0) scale(-1 1)"' : '') +
      cheeks.join('') +
      faces[face],
    `transform="translate(${center.join(' ')}) scale(${width / 572}) translate(-512 -493)"`,
  );
}

const shadow = (color: string) => ellipse(180, 252, 80, 7, color, 'opacity="0.2"');

const star = (x: number, y: number, size: number, fill: string, more = '') =>
  group(
    path(
      'M0-50L14-18 48-15 22 8 30 42 0 24-30 42-22 8-48-15-14-18Z',
      fill,
      `stroke="${fill}" stroke-width="22" stroke-linejoin="round"`,
    ),
    `transform="translate(${x} ${y}) scale(${size})" ${more}`,
  );

const glint = (x: number, y: number, size: number) =>
  path(
    'M0-1L.27-.27 1 0 .27.27 0 1-.27.27-1 0-.27-.27Z',
    '#FFE08A',
    `transform="translate(${x} ${y}) scale(${size})"`,
  );

/** Draws an announcement's image. The subject is centred in its upper part. */
function drawAnnouncement(colors: [string, string, string], subject: string): string {
  const background = createGradient(colors);
  const lights = [
    [52, 82, 46],
    [318, 66, 64],
    [300, 236, 30],
    [24, 246, 58],
    [-80, 150, 60],
    [440, 180, 70],
  ].map(([x, y, size]) => ellipse(x!, y!, size!, size!, '#ffffff', 'opacity="0.1"'));
  return (
    `<defs>${background.definition}</defs>` +
    rect(-90, -30, 540, 420, background.fill) +
    lights.join('') +
    subject
  );
}

const drawings = {
  welcome: drawAnnouncement(
    ['#FFB98A', '#FF7FA6', '#A568D8'],
    drawBubble({ center: [84, 118], width: 84, face: 'awake', fill: '#FFD9E5' }) +
      drawBubble({
        center: [280, 112],
        width: 78,
        face: 'amazed',
        fill: '#FFE7B0',
        isMirrored: true,
      }) +
      shadow('#5b1f6b') +
      drawBubble({ center: [180, 166], width: 156, face: 'glad' }) +
      glint(180, 56, 17) +
      glint(42, 197, 11) +
      glint(322, 180, 12),
  ),
  talk: drawAnnouncement(
    ['#9BE0EE', '#6AA9F4', '#7E6BE0'],
    shadow('#1f2b6b') +
      drawBubble({ center: [180, 170], width: 140, face: 'awake' }) +
      group(
        rect(38, 76, 78, 60, '#ffffff', 'rx="16"') +
          line('M56 106v0M66 98v16M76 90v32M86 96v20M96 103v6', '#6AA9F4', 6),
        'transform="rotate(-10 76 108)"',
      ) +
      group(
        rect(248, 64, 76, 76, '#ffffff', 'rx="16"') +
          rect(256, 72, 60, 60, '#BFE6FB', 'rx="10"') +
          path(
            'M256 116l16-15c4-3 8-3 12 0l10 9 7-6c3-2 6-2 9 0l6 5v13a10 10 0 0 1-10 10h-40a10 10 0 0 1-10-10z',
            '#7E8BEA',
          ) +
          ellipse(300, 87, 7, 7, '#FFD666'),
        'transform="rotate(9 286 100)"',
      ) +
      path(
        'M180 68c-11-8-18-14-18-22a10 10 0 0 1 18-5.5A10 10 0 0 1 198 46c0 8-7 14-18 22z',
        '#FFA6C2',
      ),
  ),
  stars: drawAnnouncement(
    ['#FFE09A', '#FFB074', '#F77F9F'],
    star(180, 145, 1.5, '#F0A03C') +
      star(180, 138, 1.5, '#FFDF85') +
      drawBubble({ center: [180, 166], width: 104, face: 'glad' }) +
      star(66, 118, 0.42, '#ffffff', 'opacity="0.8"') +
      star(300, 100, 0.32, '#ffffff', 'opacity="0.8"'),
  ),
};

interface AnnouncementImage {
  name: string;
  width: number;
  height: number;
  content: string;
}

/**
 * Two images for each announcement: one for the list, where text covers the lower part, and a
 * square one for its page.
 */
export const announcementImages = Object.entries(drawings).flatMap(
  ([name, drawing]): AnnouncementImage[] => {
    const cut = (width: number, height: number, view: string) =>
      `<svg width="${width}" height="${height}" viewBox="${view}">${drawing}</svg>`;
    return [
      {
        name: `notice-${name}.jpg`,
        width: 1200,
        height: 800,
        content: cut(1200, 800, '-90 30 540 360'),
      },
      {
        name: `notice-${name}-page.jpg`,
        width: 1080,
        height: 1080,
        content: cut(1080, 1080, '0 -30 360 360'),
      },
    ];
  },
);
