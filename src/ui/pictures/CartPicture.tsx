import { Circle, G, Path } from 'react-native-svg';
import { Bubble } from './Bubble';
import { Scene, Spark } from './Scene';

/** An empty cart. */
export const CartPicture = () => (
  <Scene shade={[60, 88, 38]}>
    {(paint) => (
      <>
        <Path
          d="M17 27h7.5c2.5 0 4.6 1.7 5.2 4.1L38 66"
          stroke={paint.pink[2]}
          strokeWidth={5}
          strokeLinecap="round"
          fill="none"
        />
        <Bubble
          paint={paint}
          x={65}
          y={36}
          size={0.0752}
          eyes="open"
          mouth="small"
          look={[0, -46]}
        />
        <Path
          d="M33 42h61.5c3.3 0 5.7 3.1 4.9 6.3l-4.5 17.4c-.9 3.7-4.2 6.3-8 6.3H44.6c-3.9 0-7.2-2.7-8-6.5z"
          fill={paint.pinkFill}
        />
        <Path
          d="M33 42h61.5c3.3 0 5.7 3.1 4.9 6.3l-.2.7H34.6z"
          fill={paint.white[0]}
          opacity={0.45}
        />
        <G stroke={paint.white[0]} strokeOpacity={0.6} strokeWidth={3.4} strokeLinecap="round">
          <Path d="M50 55l1.7 10M65.5 55v10M81 55l-1.7 10" />
        </G>
        <Circle cx={49} cy={82} r={6} fill={paint.deepGoldFill} />
        <Circle cx={84} cy={82} r={6} fill={paint.deepGoldFill} />
        <Circle cx={49} cy={82} r={2.2} fill={paint.white[0]} />
        <Circle cx={84} cy={82} r={2.2} fill={paint.white[0]} />
        <Spark x={101} y={25} size={5.5} color={paint.gold[1]} />
        <Circle cx={28} cy={15} r={2.2} fill={paint.pink[1]} />
      </>
    )}
  </Scene>
);
