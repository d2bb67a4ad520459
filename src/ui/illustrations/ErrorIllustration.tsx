import { Circle, G, Path, Rect } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene } from './IllustrationScene';

/** An illustration of a speech bubble with a bandage, for errors. */
export const ErrorIllustration = ({ height }: { height?: number }) => (
  <IllustrationScene height={height} shadow={[60, 88, 32]}>
    {(paint) => (
      <>
        <Path
          d="M28 31C28 25 42 20.5 60 20.5S92 25 92 31"
          fill="none"
          stroke={paint.pink[0]}
          strokeWidth={2.8}
          strokeDasharray=".1 6.200"
          strokeLinecap="round"
        />
        <SmileySpeechBubble
          paint={paint}
          x={60}
          y={57}
          size={0.1084}
          eyes="pinched"
          mouth="wavy"
          faceOffset={[0, 14]}
        />
        <Path
          d="M26.05 26.58Q27 25 27.95 26.58L29.26 28.76Q29.63 29.38 30.33 29.54L32.82 30.11Q34.61 30.53 33.4 31.92L31.73 33.84Q31.26 34.38 31.32 35.1L31.54 37.64Q31.7 39.47 30.01 38.75L27.66 37.76Q27 37.48 26.34 37.76L23.99 38.75Q22.3 39.47 22.46 37.64L22.68 35.1Q22.74 34.38 22.27 33.84L20.6 31.92Q19.39 30.53 21.18 30.11L23.67 29.54Q24.37 29.38 24.74 28.76z"
          fill={paint.deepGoldFill}
        />
        <Path
          d="M93.23 26.78Q94 25.5 94.77 26.78L95.84 28.56Q96.14 29.06 96.71 29.19L98.73 29.65Q100.18 29.99 99.2 31.12L97.84 32.69Q97.46 33.12 97.51 33.7L97.69 35.77Q97.82 37.26 96.45 36.68L94.53 35.87Q94 35.64 93.47 35.87L91.55 36.68Q90.18 37.26 90.31 35.77L90.49 33.7Q90.54 33.12 90.16 32.69L88.8 31.12Q87.82 29.99 89.27 29.65L91.29 29.19Q91.86 29.06 92.16 28.56z"
          fill={paint.deepGoldFill}
        />
        <Path
          d="M60.41 15.48Q61 14.5 61.59 15.48L62.42 16.85Q62.65 17.23 63.08 17.34L64.64 17.7Q65.76 17.95 65 18.82L63.96 20.03Q63.66 20.37 63.7 20.81L63.84 22.4Q63.94 23.55 62.88 23.1L61.41 22.47Q61 22.3 60.59 22.47L59.12 23.1Q58.06 23.55 58.16 22.4L58.3 20.81Q58.34 20.37 58.04 20.03L57 18.82Q56.24 17.95 57.36 17.7L58.92 17.34Q59.35 17.23 59.58 16.85z"
          fill={paint.goldFill}
        />
        <G transform="rotate(-32 78 41)">
          <Rect x={67} y={36.5} width={22} height={9} rx={4.5} fill="#F2AE8C" />
          <Rect x={73.5} y={36.5} width={9} height={9} rx={1} fill="#FFD9C4" />
          <G fill="#E08F6B">
            <Circle cx={76.3} cy={39.3} r={0.8} />
            <Circle cx={79.7} cy={39.3} r={0.8} />
            <Circle cx={76.3} cy={42.7} r={0.8} />
            <Circle cx={79.7} cy={42.7} r={0.8} />
          </G>
        </G>
        <Circle cx={17} cy={60} r={2.4} fill={paint.pink[0]} />
        <Circle cx={104} cy={58} r={2.4} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
