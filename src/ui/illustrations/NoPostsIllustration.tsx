import { Circle, G, Rect } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/** An illustration of an empty pinboard, for an empty list of posts. */
export const NoPostsIllustration = ({ height }: { height?: number }) => (
  <IllustrationScene height={height} shadow={[60, 88, 38]}>
    {(paint) => (
      <>
        <Rect x={31} y={60} width={5} height={27} rx={2.5} fill={paint.wood[2]} />
        <Rect x={84} y={60} width={5} height={27} rx={2.5} fill={paint.wood[2]} />
        <Rect x={18} y={15} width={84} height={54} rx={10} fill={paint.woodFill} />
        <Rect x={23} y={20} width={74} height={44} rx={6} fill={paint.wood[0]} />
        <Rect
          x={29}
          y={26}
          width={22}
          height={27}
          rx={4}
          fill={paint.pinkFill}
          transform="rotate(-5 40 39)"
        />
        <Rect
          x={56}
          y={25}
          width={16}
          height={16}
          rx={4}
          fill={paint.goldFill}
          transform="rotate(4 64 33)"
        />
        <Rect
          x={76}
          y={28}
          width={16}
          height={24}
          rx={4}
          fill={paint.skyFill}
          transform="rotate(3 84 40)"
        />
        <G fill={paint.white[0]}>
          <Circle cx={40} cy={27.5} r={2} />
          <Circle cx={64} cy={27} r={2} />
          <Circle cx={84.5} cy={30} r={2} />
        </G>
        <SmileySpeechBubble
          paint={paint}
          x={60}
          y={68}
          size={0.0682}
          eyes="open"
          mouth="smile"
          faceOffset={[0, -30]}
        />
        <Sparkle x={106} y={14} size={5.5} color={paint.gold[1]} />
        <Circle cx={14} cy={80} r={2.2} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
