import { View } from 'react-native';
import { Circle, Path } from 'react-native-svg';
import { SmileySpeechBubble, ThreeDotsSpeechBubble } from '@/ui/illustrations/SmileySpeechBubble';
import { IllustrationScene, Sparkle } from '@/ui/illustrations/IllustrationScene';

/** Two speech bubbles that face each other. */
export const ReferralSourceIllustration = () => (
  <View className="my-4 h-[154px] scale-110 justify-center">
    <IllustrationScene shadow={[60, 88, 34]}>
      {(paint) => (
        <>
          <Path
            d="M30 36c4 14 12 18 20 19M91 36c-3 13-10 18-19 20"
            stroke={paint.pink[0]}
            strokeWidth={2.8}
            strokeDasharray=".1 6.2"
            strokeLinecap="round"
          />
          <ThreeDotsSpeechBubble paint={paint} x={29} y={27} size={0.0507} />
          <ThreeDotsSpeechBubble paint={paint} x={92} y={27} size={0.0507} isMirrored />
          <SmileySpeechBubble
            paint={paint}
            x={61}
            y={63}
            size={0.0839}
            eyes="happy"
            mouth="smile"
          />
          <Sparkle x={60} y={23} size={5.5} color={paint.gold[1]} />
          <Circle cx={17} cy={62} r={2.4} fill={paint.pink[0]} />
          <Circle cx={104} cy={63} r={2.4} fill={paint.pink[1]} />
        </>
      )}
    </IllustrationScene>
  </View>
);
