import { drawMochi, moods } from './mochi';
import { ellipse, gradient, group, path, rect, scatter } from './shapes';

function backdrop(width: number, height: number, colors: string[]): string {
  const { definition, fill } = gradient(colors);
  const next = scatter(width + colors.length);
  const dots = Array.from({ length: 26 }, () => {
    const size = 10 + next() * 70;
    return ellipse(next() * width, next() * height, size, size, '#ffffff', 'opacity="0.09"');
  });
  return `<defs>${definition}</defs>${rect(0, 0, width, height, fill)}${dots.join('')}`;
}

/** A speech bubble with its tail at the left or the right. */
function bubble(x: number, y: number, width: number, color: string, tail: 'left' | 'right') {
  const height = 96;
  const corner = tail === 'left' ? x : x + width;
  const inward = tail === 'left' ? 1 : -1;
  return (
    rect(x, y, width, height, color, 'rx="46"') +
    path(
      `M${corner} ${y + height + 14} L${corner + inward * 14} ${y + 50} L${corner + inward * 62} ${y + height - 6} Z`,
      color,
    )
  );
}

const words = (x: number, y: number, lengths: number[], color: string) =>
  lengths
    .map((length, at) => {
      const start = x + lengths.slice(0, at).reduce((sum, one) => sum + one + 18, 0);
      return rect(start, y, length, 20, color, 'rx="10" opacity="0.75"');
    })
    .join('');

const mochi = (mood: string, x: number, y: number, scale: number) =>
  group(drawMochi(moods[mood] ?? ''), `transform="translate(${x} ${y}) scale(${scale})"`);

export const emblem =
  backdrop(640, 640, ['#ff9d76', '#e65c7b', '#7b4bb0']) + mochi('happy', 86, 78, 1.3);

export const welcomeNotice =
  backdrop(1200, 675, ['#ffd29c', '#ff9f88', '#e96d92']) +
  bubble(540, 110, 470, '#ffffff', 'left') +
  words(592, 148, [96, 150, 70], '#f08a7d') +
  bubble(690, 268, 380, '#8a4f9e', 'right') +
  words(742, 306, [130, 110], '#ffffff') +
  bubble(540, 426, 420, '#ffffff', 'left') +
  words(592, 464, [70, 190], '#f08a7d') +
  mochi('happy', 96, 150, 1.15);

export const talkNotice =
  backdrop(1200, 675, ['#8fd0e0', '#6a9be0', '#6d63c4']) +
  mochi('love', 60, 190, 0.92) +
  mochi('surprised', 436, 110, 0.92) +
  mochi('sleepy', 812, 200, 0.92);
