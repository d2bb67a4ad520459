import { Circle, G, Path } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene } from './IllustrationScene';

/** An illustration of an interrupted signal, shown while the device is offline. */
export const OfflineIllustration = () => (
  <IllustrationScene shadow={[60, 88, 28]}>
    {(paint) => (
      <>
        <G fill="none" strokeLinecap="round" strokeWidth={8}>
          <Path d="M22 42a54 54 0 0 1 27-15.5" stroke={paint.pink[1]} />
          <Path d="M71 26.5A54 54 0 0 1 98 42" stroke={paint.pink[0]} />
          <Path d="M36 54.5a36 36 0 0 1 48 0" stroke={paint.pink[1]} />
        </G>
        <Path
          d="M57.5 12.5l6.5 0-3 8.5h6.5L56 36l2.8-10.5h-5.6z"
          fill={paint.deepGoldFill}
          stroke={paint.gold[1]}
          strokeWidth={1.5}
          strokeLinejoin="round"
        />
        <SmileySpeechBubble
          paint={paint}
          x={60}
          y={70}
          size={0.0664}
          eyes="open"
          mouth="sad"
          faceOffset={[0, -14]}
        />
        <Circle cx={17} cy={62} r={2.4} fill={paint.pink[0]} />
        <Circle cx={103} cy={64} r={2.4} fill={paint.pink[0]} />
        <Circle cx={30} cy={76} r={1.8} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
