import { Circle, Path } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/** An illustration of a star, for an empty list of favourites. */
export const NoFavoritesIllustration = () => (
  <IllustrationScene shadow={[60, 87, 34]}>
    {(paint) => (
      <>
        <Path
          d="M55.5 17.48Q60 10 64.5 17.48L70.76 27.87Q72.51 30.78 75.82 31.55L87.63 34.29Q96.14 36.26 90.42 42.85L82.46 52.01Q80.24 54.58 80.53 57.96L81.58 70.04Q82.34 78.74 74.29 75.34L63.13 70.6Q60 69.28 56.87 70.6L45.71 75.34Q37.66 78.74 38.42 70.04L39.47 57.96Q39.76 54.58 37.54 52.01L29.58 42.85Q23.86 36.26 32.37 34.29L44.18 31.55Q47.49 30.78 49.24 27.87z"
          fill={paint.deepGoldFill}
          transform="translate(0 2.500)"
          opacity={0.75}
        />
        <Path
          d="M55.5 17.48Q60 10 64.5 17.48L70.76 27.87Q72.51 30.78 75.82 31.55L87.63 34.29Q96.14 36.26 90.42 42.85L82.46 52.01Q80.24 54.58 80.53 57.96L81.58 70.04Q82.34 78.74 74.29 75.34L63.13 70.6Q60 69.28 56.87 70.6L45.71 75.34Q37.66 78.74 38.42 70.04L39.47 57.96Q39.76 54.58 37.54 52.01L29.58 42.85Q23.86 36.26 32.37 34.29L44.18 31.55Q47.49 30.78 49.24 27.87z"
          fill={paint.goldFill}
        />
        <Path
          d="M43 41.5l9-1.8c1.5-.3 2.6-1.1 3.3-2.4l3-6"
          stroke="#fff"
          strokeOpacity={0.75}
          strokeWidth={4}
          strokeLinecap="round"
          strokeLinejoin="round"
          fill="none"
        />
        <SmileySpeechBubble paint={paint} x={60} y={68} size={0.0699} eyes="happy" mouth="smile" />
        <Circle cx={22} cy={34} r={2.8} fill={paint.pink[1]} />
        <Sparkle x={101} y={26} size={5.5} color={paint.pink[1]} />
        <Circle cx={103} cy={64} r={2.2} fill={paint.pink[0]} />
        <Circle cx={16} cy={58} r={1.8} fill={paint.pink[0]} />
      </>
    )}
  </IllustrationScene>
);
