import type { PersonDrawing } from './bust';
import { ellipse, group, line, path, rect } from './shapes';

/** Draws shoulders with a neckline, the base of all clothes. */
export const drawShoulders = (color: string, neck = 'M238 470 Q300 540 362 470') =>
  path(
    `M20 780 C30 610 96 540 190 506 L236 468 ${neck.replace('M238 470', '')} L364 468 L410 506 C504 540 570 610 580 780 Z`,
    color,
  );

export const drawFold = (d: string, color = '#000000') => line(d, color, 5, 'opacity="0.14"');

export const drawGlasses = (color: string) =>
  [260, 341]
    .map(
      (x) =>
        `<circle cx="${x}" cy="256" r="31" fill="#ffffff" fill-opacity="0.1" stroke="${color}" stroke-width="5"/>`,
    )
    .join('') + line('M291 252 Q300 246 310 252', color, 5);

export const people: Record<string, PersonDrawing> = {
  noa: {
    skin: '#f2c9a8',
    shade: '#c98a6b',
    hair: '#6b3a26',
    brows: '#5a3020',
    eyes: '#33241c',
    lips: '#c4625a',
    hairBack: path(
      'M300 78 C176 78 160 190 166 300 C170 390 150 440 168 486 C220 520 380 520 434 486 C450 440 430 390 434 300 C440 190 424 78 300 78 Z',
      '#54291a',
    ),
    hairFront:
      path(
        'M300 84 C196 82 178 176 182 300 C188 336 194 356 202 372 C206 300 212 246 232 208 C262 216 330 208 372 178 C388 220 394 300 398 372 C408 352 414 332 418 300 C422 176 404 86 300 84 Z',
        'HAIR',
      ) + line('M226 138 Q258 112 300 108', '#a8654a', 7, 'opacity="0.7"'),
    clothes:
      drawShoulders('#3f6b52') +
      path('M236 468 Q300 548 364 468 L384 492 Q300 590 214 492 Z', '#e9dcc0') +
      drawFold('M128 640 Q150 700 146 780') +
      drawFold('M470 640 Q450 700 456 780'),
    extras:
      drawGlasses('#4a2f20') +
      group(
        path('M398 168 C420 140 452 140 462 150 C456 176 428 190 398 168 Z', '#6fae7a') +
          line('M402 168 Q430 158 458 152', '#3f6b52', 3),
      ),
  },
  elias: {
    skin: '#c98e68',
    shade: '#8a5638',
    hair: '#1d1a22',
    brows: '#1d1a22',
    eyes: '#20161a',
    lips: '#9c4f48',
    hairBack: path('M300 84 C206 84 190 170 196 250 L404 250 C410 170 394 84 300 84 Z', '#16141a'),
    hairFront:
      path(
        'M300 78 C210 70 184 140 196 244 C206 222 210 196 226 176 C262 190 318 176 346 150 C374 170 388 206 404 244 C418 140 392 84 300 78 Z',
        'HAIR',
      ) + line('M232 124 Q270 96 330 104', '#4b465c', 7, 'opacity="0.8"'),
    clothes:
      drawShoulders('#2b3147') +
      path('M236 468 L300 560 L364 468 L430 520 L330 780 L270 780 L170 520 Z', '#1f2436') +
      path('M248 476 L300 552 L352 476 L334 600 L300 640 L266 600 Z', '#d9cdbd') +
      line('M172 560 C166 470 214 452 240 470 M428 560 C434 470 386 452 360 470', '#12141f', 20) +
      [140, 404]
        .map(
          (x) =>
            rect(x, 530, 56, 92, '#12141f', 'rx="26"') +
            rect(x + 10, 542, 36, 68, '#e2a04a', 'rx="18"'),
        )
        .join(''),
    extras:
      path(
        'M208 292 C214 360 256 402 300 402 C344 402 386 360 392 292 C384 318 366 322 342 316 C320 308 280 308 258 316 C234 322 216 318 208 292 Z',
        '#1d1a22',
        'opacity="0.42"',
      ) + line('M277 332 Q300 347 326 330', '#c9756b', 7),
    smile: 7,
  },
  mika: {
    skin: '#f7d3b2',
    shade: '#d49a78',
    hair: '#2a1c22',
    brows: '#2a1c22',
    eyes: '#2a1c22',
    lips: '#d3524f',
    hairBack:
      `<circle cx="300" cy="66" r="58" fill="#22161b"/>` +
      path('M300 92 C198 92 186 180 192 280 L408 280 C414 180 402 92 300 92 Z', '#22161b'),
    hairFront:
      path(
        'M300 90 C206 88 184 160 190 276 C200 250 204 226 212 206 C240 212 270 196 290 168 C316 196 356 210 390 206 C396 226 400 250 410 276 C416 160 394 92 300 90 Z',
        'HAIR',
      ) +
      path(
        'M194 190 C214 118 386 118 406 190 C394 160 350 140 300 140 C250 140 206 160 194 190 Z',
        '#f2b33d',
      ) +
      [230, 266, 300, 334, 370]
        .map((x, index) => ellipse(x, 146 + Math.abs(index - 2) * 5, 5, 5, '#ffffff'))
        .join(''),
    clothes:
      drawShoulders('#f4f0ea') +
      path('M186 560 L214 780 L386 780 L414 560 Q300 606 186 560 Z', '#e0705a') +
      line('M192 562 L232 480 M408 562 L368 480', '#e0705a', 20) +
      drawFold('M260 680 H340'),
    extras:
      ellipse(246, 300, 4, 4, '#c98a6b') +
      ellipse(258, 308, 3, 3, '#c98a6b') +
      ellipse(350, 304, 4, 4, '#c98a6b') +
      ellipse(372, 236, 15, 7, '#ffffff', 'opacity="0.75" transform="rotate(-24 372 236)"'),
    smile: 16,
  },
  theo: {
    skin: '#eebb94',
    shade: '#bb7c58',
    hair: '#c29255',
    brows: '#94682f',
    eyes: '#25404f',
    lips: '#b5645a',
    hairBack: path('M300 96 C214 96 196 170 200 246 L400 246 C404 170 386 96 300 96 Z', '#a4763c'),
    hairFront:
      path(
        'M300 84 C222 76 186 126 198 232 C206 212 208 196 218 180 C240 178 256 168 268 152 C296 168 352 166 378 178 C390 194 394 212 402 232 C416 130 386 86 300 84 Z',
        'HAIR',
      ) + line('M236 122 Q268 102 316 106', '#e6bf85', 8, 'opacity="0.8"'),
    clothes:
      drawShoulders('#27485f') +
      path('M226 452 Q300 530 374 452 L392 500 Q300 580 208 500 Z', '#1f3a4e') +
      [560, 610, 660, 710]
        .map((y) =>
          line(
            `M${110 - (y - 560) / 4} ${y + 20} Q300 ${y + 66} ${490 + (y - 560) / 4} ${y + 20}`,
            '#5d8aa3',
            6,
            'opacity="0.5"',
          ),
        )
        .join(''),
    extras:
      path(
        'M212 306 C222 366 260 400 300 400 C340 400 378 366 388 306 C374 330 352 336 300 336 C248 336 226 330 212 306 Z',
        '#a4763c',
        'opacity="0.28"',
      ) + line('M277 332 Q300 341 326 330', '#a5574d', 5.5),
    smile: 5,
  },
  kit: {
    skin: '#dba585',
    shade: '#a16a50',
    hair: '#b9a7e6',
    brows: '#7d6aa8',
    eyes: '#2c2347',
    lips: '#b45873',
    hairBack: path(
      'M300 84 C198 84 176 180 186 300 C190 340 206 360 220 366 L392 330 C418 250 412 84 300 84 Z',
      '#9382c6',
    ),
    hairFront:
      path(
        'M318 76 C216 64 172 150 180 292 C184 330 196 350 208 358 C202 300 210 240 244 196 C286 200 350 176 370 138 C384 168 396 200 402 250 C424 160 400 88 318 76 Z',
        'HAIR',
      ) + line('M214 170 Q244 112 312 104', '#e4daff', 8, 'opacity="0.85"'),
    clothes:
      drawShoulders('#34305f') +
      path(
        'M190 470 C230 440 370 440 410 470 C430 520 400 560 300 566 C200 560 170 520 190 470 Z',
        '#e58a6b',
      ) +
      path('M330 556 L372 548 L388 720 L340 728 Z', '#d67657') +
      line('M206 500 Q300 540 394 500', '#f4b59d', 7, 'opacity="0.7"'),
    extras:
      path('M207 300 l5 12 13 1 -10 9 3 13 -11 -7 -11 7 3 -13 -10 -9 13 -1 Z', '#ffe08a') +
      ellipse(262, 298, 3.5, 3.5, '#ffe08a') +
      ellipse(274, 306, 2.5, 2.5, '#ffe08a'),
    smile: 12,
  },
  ada: {
    skin: '#f0c3a0',
    shade: '#bd7f5c',
    hair: '#b4512a',
    brows: '#8f3d1d',
    eyes: '#274238',
    lips: '#b8473f',
    hairBack: path(
      'M300 82 C190 82 176 180 184 290 C160 380 120 420 132 520 C196 560 240 470 250 420 L350 420 C380 360 420 330 416 280 C424 180 410 82 300 82 Z',
      '#933e1d',
    ),
    hairFront:
      path(
        'M300 84 C196 80 178 170 188 290 C198 250 206 222 224 196 C256 196 280 184 292 164 C318 192 360 198 378 196 C394 222 402 250 412 290 C422 170 404 88 300 84 Z',
        'HAIR',
      ) +
      line('M170 420 Q146 460 152 510', '#d9774a', 8, 'opacity="0.7"') +
      rect(186, 128, 228, 24, '#5b3a26', 'rx="12"') +
      [252, 348]
        .map(
          (x) =>
            `<circle cx="${x}" cy="138" r="35" fill="#8fc7cf" stroke="#d8a34a" stroke-width="10"/>` +
            line(`M${x - 16} 132 L${x - 2} 118`, '#ffffff', 6, 'opacity="0.8"'),
        )
        .join(''),
    clothes:
      drawShoulders('#6e452c') +
      path('M236 468 L300 570 L364 468 L440 500 L360 640 L300 600 L240 640 L160 500 Z', '#8a5a3a') +
      path('M252 476 L300 556 L348 476 L330 590 L270 590 Z', '#efe6d2') +
      [660, 710].map((y) => ellipse(300, y, 8, 8, '#d8a34a')).join(''),
    extras: path(
      'M340 300 C356 292 376 298 372 310 C362 318 344 314 340 300 Z',
      '#4b4038',
      'opacity="0.45"',
    ),
    smile: 12,
  },
  wren: {
    skin: '#f0c8ac',
    shade: '#c08a6c',
    hair: '#f3efe6',
    brows: '#e9e3d6',
    eyes: '#34424e',
    lips: '#b0675c',
    hairBack: path(
      'M196 200 C176 220 172 290 196 320 L404 320 C428 290 424 220 404 200 Z',
      '#ddd5c6',
    ),
    hairFront:
      path('M208 190 C186 206 182 268 200 306 C206 270 208 236 222 206 Z', 'HAIR') +
      path('M392 190 C414 206 418 268 400 306 C394 270 392 236 378 206 Z', 'HAIR'),
    clothes:
      drawShoulders('#efe7d8') +
      path('M196 506 L276 620 L270 780 L60 780 C70 640 110 550 196 506 Z', '#55403a') +
      path('M404 506 L324 620 L330 780 L540 780 C530 640 490 550 404 506 Z', '#4a3732') +
      path('M262 486 L300 512 L338 486 L344 530 L300 516 L256 530 Z', '#a8413c') +
      line('M392 640 Q420 700 470 690', '#d8a34a', 5) +
      `<circle cx="476" cy="694" r="15" fill="#e8bb62"/>`,
    extras:
      path(
        'M206 286 C204 400 250 478 300 482 C350 478 396 400 394 286 C384 316 362 322 336 316 C316 306 284 306 264 316 C238 322 216 316 206 286 Z',
        '#f3efe6',
      ) +
      path(
        'M248 322 C270 298 292 304 300 314 C308 304 330 298 352 322 C332 336 312 334 300 326 C288 334 268 336 248 322 Z',
        '#ffffff',
      ) +
      line('M284 342 Q300 352 318 342', '#b0675c', 5) +
      line('M270 400 Q280 436 292 456 M330 400 Q322 436 312 456', '#ddd5c6', 5) +
      drawGlasses('#a9803f') +
      line('M238 224 Q260 210 282 222 M320 222 Q342 210 364 224', '#ffffff', 9),
    smile: 8,
  },
};
