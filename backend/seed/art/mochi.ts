import { createGradient, ellipse, group, line, path } from './shapes';

const ink = '#4a3440';

const eye = (x: number) => ellipse(x, 186, 11, 14, ink) + ellipse(x - 4, 181, 4, 5, '#ffffff');
const openEyes = eye(136) + eye(224);
const happyEyes = line('M122 190 Q136 170 150 190 M210 190 Q224 170 238 190', ink, 8);
const closedEyes = line('M122 184 Q136 198 150 184 M210 184 Q224 198 238 184', ink, 8);
const cheeks = (opacity: number) =>
  [110, 250].map((x) => ellipse(x, 212, 21, 13, '#ff8f9c', `opacity="${opacity}"`)).join('');

const heart = (x: number, y: number, size: number) =>
  group(
    path('M0 30 C-46 0 -30 -32 0 -10 C30 -32 46 0 0 30 Z', '#f2566b'),
    `transform="translate(${x} ${y}) scale(${size})"`,
  );

export const moodFaces: Record<string, string> = {
  happy:
    happyEyes +
    cheeks(0.75) +
    path('M152 212 H208 C206 248 154 248 152 212 Z', '#b8404f') +
    path('M164 232 Q180 220 196 232 Q180 244 164 232 Z', '#ff9aa6') +
    line('M58 92 L44 70 M300 92 L316 70 M322 128 L346 118 M36 128 L14 118', '#ffc24d', 9),
  love:
    happyEyes +
    cheeks(0.9) +
    line('M166 214 Q180 228 194 214', ink, 7) +
    heart(66, 84, 0.9) +
    heart(304, 70, 1.2) +
    heart(180, 282, 1.7),
  shy:
    line('M124 176 L148 188 L124 200 M236 176 L212 188 L236 200', ink, 8) +
    cheeks(1) +
    line('M98 206 l-8 14 M112 206 l-8 14 M248 206 l-8 14 M262 206 l-8 14', '#e8566a', 5) +
    line('M168 222 Q174 214 180 222 Q186 230 192 222', ink, 7),
  sad:
    openEyes +
    cheeks(0.5) +
    line('M116 160 Q132 150 148 160 M212 160 Q228 150 244 160', ink, 6, 'opacity="0.7"') +
    line('M160 232 Q180 214 200 232', ink, 7) +
    path('M132 206 C110 250 118 290 134 290 C150 290 154 250 132 206 Z', '#7cc4f2') +
    path('M228 206 C206 250 214 290 230 290 C246 290 250 250 228 206 Z', '#7cc4f2'),
  angry:
    openEyes +
    cheeks(1) +
    line('M112 152 L152 168 M248 152 L208 168', ink, 9) +
    line('M162 226 Q180 212 198 226', ink, 7) +
    line('M288 70 l14 -14 M288 98 l26 0 M262 62 l0 -24', '#e8566a', 10),
  surprised:
    ellipse(136, 182, 20, 24, '#ffffff', `stroke="${ink}" stroke-width="6"`) +
    ellipse(224, 182, 20, 24, '#ffffff', `stroke="${ink}" stroke-width="6"`) +
    ellipse(136, 184, 7, 9, ink) +
    ellipse(224, 184, 7, 9, ink) +
    cheeks(0.6) +
    ellipse(180, 236, 14, 19, '#b8404f') +
    line('M318 60 L308 104 M304 126 L303 128', '#ffb02e', 13),
  calm:
    line('M120 186 H150 M210 186 H240', ink, 8) +
    cheeks(0.45) +
    line('M166 222 H194', ink, 7) +
    path('M262 130 C250 152 254 168 266 168 C278 168 282 152 262 130 Z', '#7cc4f2') +
    ellipse(276, 240, 26, 17, '#ffffff', 'opacity="0.95"') +
    ellipse(310, 226, 15, 10, '#ffffff', 'opacity="0.95"'),
  sleepy:
    closedEyes +
    cheeks(0.7) +
    ellipse(180, 220, 9, 7, '#b8404f') +
    path('M92 116 C130 30 236 34 276 104 C222 84 150 90 92 116 Z', '#6f78c9') +
    line('M92 116 C150 90 222 84 276 104', '#a9b0ee', 13) +
    ellipse(286, 76, 17, 17, '#ffe08a') +
    line('M300 128 h26 l-26 30 h26', '#6f78c9', 8) +
    line('M332 84 h16 l-16 19 h16', '#6f78c9', 6),
};

/** Draws a soft, round creature. Its white outline makes it visible on every background. */
export function drawMochi(face: string): string {
  const { definition, fill } = createGradient(['#ffffff', '#fff0e2', '#fbd5c0']);
  const body =
    'M180 84 C214 84 226 96 240 90 C252 60 292 66 284 106 C280 122 296 140 306 170 C326 236 300 312 180 312 C60 312 34 236 54 170 C64 140 80 122 76 106 C68 66 108 60 120 90 C134 96 146 84 180 84 Z';
  return (
    `<defs>${definition}</defs>` +
    path(body, '#ffffff', 'stroke="#ffffff" stroke-width="24" stroke-linejoin="round"') +
    path(body, fill, `stroke="${ink}" stroke-width="7" stroke-linejoin="round"`) +
    ellipse(126, 126, 22, 12, '#ffffff', 'opacity="0.9" transform="rotate(-28 126 126)"') +
    face
  );
}
