import { Circle, G, Path, Rect } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/** An illustration of a signpost, for pages that do not exist. */
export const NotFoundIllustration = () => (
  <IllustrationScene shadow={[60, 88, 36]}>
    {(paint) => (
      <>
        <Rect x={69} y={14} width={6} height={73} rx={3} fill={paint.woodFill} />
        <Path
          d="M50 20.5h39.5c1.3 0 2.5.6 3.3 1.6l4.9 6a3 3 0 0 1 0 3.8l-4.9 6a4.3 4.3 0 0 1-3.3 1.6H50a4 4 0 0 1-4-4v-11a4 4 0 0 1 4-4z"
          fill={paint.deepPinkFill}
        />
        <Path
          d="M93 45.5H57.5c-1.2 0-2.4.6-3.2 1.5l-4.4 5.2a3 3 0 0 0 0 3.9l4.4 5.2c.8.9 2 1.5 3.2 1.5H93a4 4 0 0 0 4-4v-9.3a4 4 0 0 0-4-4z"
          fill={paint.deepGoldFill}
        />
        <G stroke={paint.white[0]} strokeOpacity={0.75} strokeWidth={3.4} strokeLinecap="round">
          <Path d="M54 30h22M64 54.2h22" />
        </G>
        <SmileySpeechBubble
          paint={paint}
          x={38}
          y={67}
          size={0.0717}
          eyes="open"
          mouth="round"
          faceOffset={[30, -26]}
        />
        <Sparkle x={25} y={30} size={6} color={paint.gold[1]} />
        <Circle cx={104} cy={74} r={2.2} fill={paint.pink[1]} />
        <Circle cx={15} cy={52} r={2} fill={paint.pink[0]} />
      </>
    )}
  </IllustrationScene>
);
