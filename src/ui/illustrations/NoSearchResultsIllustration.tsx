/*
 * Draws a magnifying glass with a surprised speech bubble in its lens, on the background that
 * `IllustrationScene` provides.
 */
import { Circle, Path } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/**
 * The handle starts at (80, 62), 30 units from the lens centre (56, 44). The disc of radius 33 is
 * drawn later and hides that end. The inner disc of radius 26 leaves a rim of 7. The white
 * reflection follows the bubble, so the face seems to be behind the glass.
 */
export const NoSearchResultsIllustration = () => (
  <IllustrationScene shadow={[62, 87, 32]}>
    {(paint) => (
      <>
        <Path d="M80 62l17.5 16.5" stroke={paint.pink[2]} strokeWidth={10} strokeLinecap="round" />
        <Path
          d="M84 65.8l12.5 11.7"
          stroke={paint.pink[0]}
          strokeWidth={3}
          strokeLinecap="round"
          opacity={0.8}
        />
        <Circle cx={56} cy={44} r={33} fill={paint.deepPinkFill} />
        <Circle cx={56} cy={44} r={26} fill={paint.skyFill} />
        <SmileySpeechBubble
          paint={paint}
          x={56}
          y={46}
          size={0.0717}
          eyes="open"
          mouth="round"
          faceOffset={[26, -4]}
        />
        <Path
          d="M36.5 36c2.5-6.3 7-10.5 13.5-12"
          stroke="#fff"
          strokeWidth={3.6}
          strokeLinecap="round"
          opacity={0.9}
          fill="none"
        />
        <Sparkle x={102} y={30} size={6} color={paint.gold[1]} />
        <Circle cx={17} cy={70} r={2.4} fill={paint.pink[0]} />
        <Circle cx={97} cy={50} r={2} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
