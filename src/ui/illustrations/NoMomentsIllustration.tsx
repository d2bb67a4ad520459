/*
 * Draws a tilted photo of a landscape with a speech bubble in front of its lower left corner, in
 * colours that `IllustrationScene` hands to the function.
 */
import { Circle, G, Path, Rect } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/**
 * The group turns around (66, 46), the centre of the white card (38 + 56/2, 15 + 62/2), so the
 * photo tilts in place. Its shadow is the same rectangle 2.5 units lower and must be drawn first.
 * An omitted `height` falls back to the scene's default.
 */
export const NoMomentsIllustration = ({ height }: { height?: number }) => (
  <IllustrationScene height={height} shadow={[62, 87, 34]}>
    {(paint) => (
      <>
        <G transform="rotate(-7 66 46)">
          <Rect x={38} y={17.5} width={56} height={62} rx={7} fill={paint.shade} opacity={0.42} />
          <Rect x={38} y={15} width={56} height={62} rx={7} fill={paint.whiteFill} />
          <Rect x={43.5} y={20.5} width={45} height={41} rx={4} fill={paint.skyFill} />
          <Path
            d="M43.5 50l10-9c2-1.8 5-1.8 7 0l7 6.5 4.5-4c2-1.7 4.7-1.7 6.6 0l9.9 8.5v5.5a4 4 0 0 1-4 4h-37a4 4 0 0 1-4-4z"
            fill={paint.deepPinkFill}
          />
          <Circle cx={77} cy={31} r={5} fill={paint.goldFill} />
        </G>
        <SmileySpeechBubble
          paint={paint}
          x={38}
          y={68}
          size={0.0629}
          eyes="happy"
          mouth="smile"
          faceOffset={[20, 0]}
        />
        <Sparkle x={104} y={28} size={6} color={paint.gold[1]} />
        <Circle cx={22} cy={38} r={2.6} fill={paint.pink[0]} />
        <Circle cx={104} cy={72} r={2} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
