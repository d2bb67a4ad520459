import { Circle } from 'react-native-svg';
import { SmileySpeechBubble, ThreeDotsSpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/** An illustration of two speech bubbles, for an empty list of chats. */
export const NoChatsIllustration = () => (
  <IllustrationScene shadow={[60, 87, 36]}>
    {(paint) => (
      <>
        <ThreeDotsSpeechBubble paint={paint} x={78} y={38} size={0.0769} isMirrored />
        <SmileySpeechBubble
          paint={paint}
          x={46}
          y={62}
          size={0.0874}
          eyes="open"
          mouth="smile"
          faceOffset={[34, -22]}
        />
        <Sparkle x={24} y={27} size={6} color={paint.gold[1]} />
        <Circle cx={101} cy={66} r={2.6} fill={paint.pink[0]} />
        <Circle cx={36} cy={19} r={1.8} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
