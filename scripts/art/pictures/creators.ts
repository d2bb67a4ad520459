/*
 * Draws the backgrounds and the seal for the creator screens, along with pictures for empty lists
 * and network errors. The backgrounds are made by two direct calls that pass a name and a set of
 * colours, while the seal gets its two versions from `inBothSchemes`. The empty states only place
 * an existing SVG drawing in a picture of the right size.
 */
import { inBothSchemes, picture } from '../picture';
import { embedSvg, linearGradient, petal, radialGradient } from '../shapes';

/**
 * `sky` and `light` must be bare colours, because `drawBackground` also appends `100% 0` to them.
 * Fading to the same colour at zero opacity keeps the hue steady up to the transparent end.
 */
interface Colors {
  sky: string;
  light: string;
  /**
   * The order matters: the first colour goes to the two largest petals and two small ones, the
   * second to the three of middle size.
   */
  petals: [string, string];
}

/** Draws a background whose lower edge fades into the background of the screen. */
const drawBackground = (name: string, { sky, light, petals: [deep, pale] }: Colors) =>
  picture(
    `images/creators/creator-bg-${name}.png`,
    [390, 234],
    linearGradient('sky', [sky, `${sky} 100% 0`]) +
      radialGradient('light', [light, `${light} 100% 0`]) +
      linearGradient('fade', ['#fff', '#fff 60%', '#000']) +
      `<mask id="end"><rect width="390" height="234" fill="url(#fade)"/></mask>
      <g mask="url(#end)"><rect width="390" height="234" fill="url(#sky)"/><circle cx="330" cy="40" r="150" fill="url(#light)"/><circle cx="30" cy="120" r="110" fill="url(#light)" opacity=".7"/></g>` +
      petal(92, 66, -32, 0.9, deep) +
      petal(140, 84, 24, 0.5, pale) +
      petal(214, 58, 68, 0.62, pale) +
      petal(276, 88, 18, 1.05, deep, 0.8) +
      petal(346, 74, -46, 0.7, pale) +
      petal(180, 88, 10, 0.36, deep, 1) +
      petal(318, 48, 80, 0.4, deep, 0.8),
  );

/** A rosette with a pen nib, faint enough for text on top. */
const seals = inBothSchemes(
  'images/creators/creator-seal',
  {
    light: { rim: '#FFD7E4', face: '#FFF1F6', nib: '#FFB9D0', shade: '#FF9CBE', shine: 0.5 },
    dark: { rim: '#4A363E', face: '#5C414C', nib: '#C98AA2', shade: '#A86F86', shine: 0.06 },
  },
  (file, { rim, face, nib, shade, shine }) => {
    // Fourteen circles of radius 11.5 form the wavy rim. Their centres are about 18.2 apart, less
    // than the diameter of 23, so neighbours overlap without gaps. With fewer circles, check that
    // this still holds.
    const scallops = Array.from({ length: 14 }, (_, at) => {
      const angle = (at / 14) * 2 * Math.PI;
      // The first circle lands at (101, 60) and the eighth opposite it at (19, 60).
      const [x, y] = [60 + 41 * Math.cos(angle), 60 + 41 * Math.sin(angle)];
      return `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="11.5"/>`;
    }).join('');
    // The seal is designed around (60, 60), and the transform brings that point to 60 × 0.88 − 4.8
    // = 48, the middle of the picture. The rim reaches 41 + 11.5 = 52.5 from the centre, or 46.2
    // after scaling, so it just fits. The nib turns around the same point and stays centred.
    return picture(
      file,
      [96, 96],
      `<g transform="translate(-4.8 -4.8) scale(.88)">
        <g fill="${rim}">${scallops}<circle cx="60" cy="60" r="43"/></g>
        <circle cx="60" cy="60" r="36" fill="${face}"/>
        <path d="M24 60a36 36 0 0 1 72 0 40 30 0 0 0-72 0z" fill="#fff" opacity="${shine}"/>
        <g transform="rotate(38 60 60)">
          <path d="M60 31c7 8 12.5 15.5 12.5 24 0 6-3 11.5-6.5 16H54c-3.5-4.5-6.5-10-6.5-16C47.5 46.5 53 39 60 31z" fill="${nib}"/>
          <path d="M60 31c7 8 12.5 15.5 12.5 24 0 6-3 11.5-6.5 16h-6z" fill="${shade}"/>
          <path d="M60 34v17" stroke="${face}" stroke-width="2.6" stroke-linecap="round"/>
          <circle cx="60" cy="54.5" r="4" fill="${face}"/>
          <rect x="52" y="74" width="16" height="10" rx="4" fill="${shade}"/>
        </g>
      </g>`,
    );
  },
);

/**
 * The last two drawings are taller than their pictures: 94 points starting at −3 end at 91, so 3
 * points are cropped at the top and 5 at the bottom.
 */
export const creatorPictures = [
  drawBackground('light', { sky: '#FFD3E1', light: '#FFF0F5', petals: ['#FFB4CD', '#FFF6F9'] }),
  drawBackground('dark', { sky: '#4A2F3B', light: '#5A3746', petals: ['#7A5361', '#5E3F4C'] }),
  ...seals,
  picture(
    'images/creators/creator-home-empty.png',
    [100, 100],
    embedSvg('empty/page', 0, 8, 100, 84),
  ),
  picture('images/empty-content.png', [113, 86], embedSvg('empty/posts', 0, -3, 113, 94)),
  picture('images/network-error.png', [113, 86], embedSvg('empty/offline', 0, -3, 113, 94)),
];
