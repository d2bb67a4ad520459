import type { ReactNode } from 'react';
import { Circle, Ellipse, G, Path } from 'react-native-svg';
import type { IllustrationColorsAndGradients } from './paint';

interface BubbleShapeProps {
  paint: IllustrationColorsAndGradients;
  x: number;
  y: number;
  size: number;
  /** Whether the tail points to the right. */
  isMirrored?: boolean;
}

const SPEECH_BUBBLE_SVG_PATH =
  'M512 250C354 250 226 359 226 493c0 77 42 146 108 186l-22 94c-3 15 13 26 26 18l100-62c24 5 48 8 74 8 158 0 286-110 286-244S670 250 512 250z';

/** The shape of the app's speech bubble, with a shadow below. */
const BubbleShape = ({
  paint,
  x,
  y,
  size,
  isMirrored,
  fill,
  children,
}: BubbleShapeProps & { fill: string; children: ReactNode }) => (
  <G transform={`translate(${x} ${y}) scale(${size}) translate(-512 -493)`}>
    <G transform={isMirrored ? 'translate(1024 0) scale(-1 1)' : undefined}>
      <Path
        d={SPEECH_BUBBLE_SVG_PATH}
        fill={paint.shade}
        opacity={0.42}
        transform="translate(0 24)"
      />
      <Path d={SPEECH_BUBBLE_SVG_PATH} fill={fill} />
    </G>
    {children}
  </G>
);

const EYES = {
  happy: 'M378 508q42 -50 84 0M562 508q42 -50 84 0',
  shut: 'M378 484q42 44 84 0M562 484q42 44 84 0',
  pinched: 'M388 460l58 32l-58 32M636 460l-58 32l58 32',
};

const MOUTHS = {
  smile: 'M456 572q56 54 112 0',
  small: 'M484 580q28 22 56 0',
  sad: 'M466 600q46 -42 92 0',
  wavy: 'M452 592q20 -26 40 0t40 0t40 0',
};

interface SmileySpeechBubbleProps extends BubbleShapeProps {
  eyes: 'open' | keyof typeof EYES;
  mouth: 'round' | keyof typeof MOUTHS;
  /**
   * Offset of the face from the middle of the bubble. An offset makes the bubble look in that
   * direction.
   */
  faceOffset?: [x: number, y: number];
}

/** A speech bubble with a face. All illustrations contain this character. */
export function SmileySpeechBubble({
  eyes,
  mouth,
  faceOffset = [0, 0],
  ...body
}: SmileySpeechBubbleProps) {
  const { paint } = body;
  const line = {
    stroke: paint.ink,
    strokeWidth: 26,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  } as const;
  return (
    <BubbleShape {...body} fill={paint.whiteFill}>
      <G transform={`translate(${faceOffset.join(' ')})`}>
        {[352, 672].map((x) => (
          <Ellipse key={x} cx={x} cy={568} rx={42} ry={27} fill={paint.pink[1]} opacity={0.5} />
        ))}
        {eyes !== 'open' ? (
          <Path d={EYES[eyes]} {...line} />
        ) : (
          [420, 604].map((x) => (
            <G key={x}>
              <Circle cx={x} cy={490} r={36} fill={paint.ink} />
              <Circle cx={x - 11} cy={477} r={11} fill="#FFFFFF" />
            </G>
          ))
        )}
        {mouth === 'round' ? (
          <Ellipse cx={512} cy={594} rx={24} ry={29} fill={paint.ink} />
        ) : (
          <Path d={MOUTHS[mouth]} {...line} />
        )}
      </G>
    </BubbleShape>
  );
}

/** A speech bubble with three dots, like a typing indicator. */
export const ThreeDotsSpeechBubble = (body: BubbleShapeProps) => (
  <BubbleShape {...body} fill={body.paint.deepPinkFill}>
    {[392, 512, 632].map((x) => (
      <Circle key={x} cx={x} cy={493} r={42} fill={body.paint.white[0]} />
    ))}
  </BubbleShape>
);
