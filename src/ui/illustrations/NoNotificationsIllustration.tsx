/*
 * Draws a golden bell with a speech bubble at its lower right, using the colours that
 * `IllustrationScene` passes in. The bell is built from the back to the front: body, highlight,
 * rim and clapper.
 */
import { Circle, Path } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/**
 * The clapper is a half disc of radius 9 from x 51 to 69, centred on the bell's axis at x 60. Its
 * flat side lies at y 68, where the body and the rim end, so moving one of them opens a gap or an
 * overlap.
 */
export const NoNotificationsIllustration = ({ height }: { height?: number }) => (
  <IllustrationScene height={height} shadow={[60, 87, 34]}>
    {(paint) => (
      <>
        <Path
          d="M60 12.5a4.5 4.5 0 0 1 4.5 4.5c9.5 2 15.5 9.7 15.5 20v12c0 4.5 1.7 7.8 5 11 3 3 1 8-3.3 8H38.3c-4.3 0-6.3-5-3.3-8 3.3-3.2 5-6.5 5-11V37c0-10.3 6-18 15.5-20a4.5 4.5 0 0 1 4.5-4.5z"
          fill={paint.goldFill}
        />
        <Path
          d="M49 27c-3 3-4 6.5-4 11v9"
          stroke="#fff"
          strokeOpacity={0.65}
          strokeWidth={4}
          strokeLinecap="round"
          fill="none"
        />
        <Path
          d="M34 62h52c1.8 2.7-.2 6-3.7 6H37.7c-3.5 0-5.5-3.3-3.7-6z"
          fill={paint.gold[2]}
          opacity={0.55}
        />
        <Path d="M51 68h18a9 9 0 0 1-18 0z" fill={paint.deepPinkFill} />
        <SmileySpeechBubble
          paint={paint}
          x={86}
          y={72}
          size={0.0559}
          isMirrored
          eyes="shut"
          mouth="small"
        />
        <Circle cx={97} cy={40} r={3.2} fill={paint.pink[1]} />
        <Circle cx={104} cy={31} r={2.2} fill={paint.pink[0]} />
        <Circle cx={109} cy={24} r={1.5} fill={paint.pink[0]} />
        <Sparkle x={25} y={33} size={5.5} color={paint.pink[1]} />
        <Circle cx={21} cy={60} r={2.4} fill={paint.pink[0]} />
      </>
    )}
  </IllustrationScene>
);
