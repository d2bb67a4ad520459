/*
 * Draws a wooden cupboard with its door swung open to the left, a faded heart in the upper
 * compartment and a smiling speech bubble in the lower one. `IllustrationScene` calls the function
 * with the colours and places the result above its background and shadow.
 */
import { Circle, Path, Rect } from 'react-native-svg';
import { SmileySpeechBubble } from './SmileySpeechBubble';
import { IllustrationScene, Sparkle } from './IllustrationScene';

/**
 * Later shapes cover earlier ones, so the order matters: the legs start at y 80 and the body,
 * which ends at y 83, hides their tops. The compartments span y 20 to 46 and 51 to 77, which
 * leaves a shelf of 5 units between them. The door ends at x 29, where the body begins.
 */
export const NoGiftsIllustration = () => (
  <IllustrationScene shadow={[60, 89, 38]}>
    {(paint) => (
      <>
        <Rect x={34} y={80} width={7} height={8} rx={2.5} fill={paint.wood[2]} />
        <Rect x={79} y={80} width={7} height={8} rx={2.5} fill={paint.wood[2]} />
        <Rect x={29} y={14} width={62} height={69} rx={9} fill={paint.woodFill} />
        <Rect x={35} y={20} width={50} height={26} rx={4.5} fill={paint.wood[0]} />
        <Rect x={35} y={51} width={50} height={26} rx={4.5} fill={paint.wood[0]} />
        <Path
          d="M35 24.5a4.5 4.5 0 0 1 4.5-4.5h41a4.5 4.5 0 0 1 4.5 4.5V27H35zM35 55.5a4.5 4.5 0 0 1 4.5-4.5h41a4.5 4.5 0 0 1 4.5 4.5V58H35z"
          fill={paint.wood[1]}
          opacity={0.75}
        />
        <Path
          d="M60 43.5c-5.5-3.5-8.5-6.3-8.5-10a4.7 4.7 0 0 1 8.5-2.7 4.7 4.7 0 0 1 8.5 2.7c0 3.7-3 6.5-8.5 10z"
          fill={paint.pink[0]}
          opacity={0.55}
        />
        <SmileySpeechBubble
          paint={paint}
          x={60}
          y={64.5}
          size={0.0472}
          eyes="open"
          mouth="smile"
          faceOffset={[0, -10]}
        />
        <Path
          d="M29 20a6 6 0 0 0-6-4.5l-6.5 1.7a4 4 0 0 0-3 3.9v55.3a4 4 0 0 0 3 3.9l6.5 1.7a6 6 0 0 0 6-4.5z"
          fill={paint.woodFill}
        />
        <Path
          d="M17.5 24.5l6-1.5a1.5 1.5 0 0 1 2 1.5v48.5a1.5 1.5 0 0 1-2 1.5l-6-1.5z"
          fill={paint.wood[0]}
          opacity={0.55}
        />
        <Circle cx={21.5} cy={49} r={2.4} fill={paint.gold[2]} />
        <Sparkle x={103} y={29} size={5.5} color={paint.gold[1]} />
        <Circle cx={105} cy={60} r={2.4} fill={paint.pink[1]} />
      </>
    )}
  </IllustrationScene>
);
