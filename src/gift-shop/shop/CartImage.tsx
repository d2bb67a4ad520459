/*
 * Draws the picture of the cart button: a shopping cart with a gift in it, on a round pink
 * background. All shapes use coordinates in an area of 80 by 80.
 */
import { useId } from 'react';
import { Circle, G, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { SvgDefinitions } from '@/ui/icons/art/SvgDefinitions';
import { Icon } from '@/ui/icons/Icon';

export function CartImage() {
  // In browsers, the ids in all SVG images share one document. A fixed id could therefore clash
  // with another gradient, so each instance gets its own.
  const gradientId = useId();
  // Later shapes cover earlier ones, so the order matters. The gift reaches down to 40 and the
  // basket begins at 35, so the basket must come after the gift to hide its lower end. The group
  // passes a white stroke to its shapes, and the filled ones turn it off with `stroke="none"`.
  return (
    <Icon width={80} view={[80, 80]}>
      <SvgDefinitions>
        <LinearGradient id={gradientId} x1={0} x2={0} y1={0} y2={1}>
          <Stop offset={0} stopColor="#FFBFD4" />
          <Stop offset={0.5} stopColor="#FF9ABB" />
          <Stop offset={1} stopColor="#F774A0" />
        </LinearGradient>
      </SvgDefinitions>
      <Circle cx={40} cy={42} r={36} fill={`url(#${gradientId})`} />
      <G strokeLinecap="round" stroke="white">
        <Path d="M18 26C23 17 31 12.5 40 12.5" strokeOpacity={0.7} strokeWidth={3} />
        <G stroke="none">
          <Rect x={37} y={28} width={17} height={12} fill="#FF6F9E" />
          <Rect x={35.5} y={25.4} width={20} height={4.8} rx={1.6} fill="#FFD3E1" />
          <Path
            d="M43.5 25.4h4V40h-4zM45.5 24.6c-1.4-3-5-5-6.6-3.3s-.2 4 2 4zM45.5 24.6c1.4-3 5-5 6.6-3.3s.2 4-2 4z"
            fill="#F9C04D"
          />
        </G>
        <Path d="M18.5 29H23.2Q25.2 29 25.7 31L29.6 49.5Q30.3 53 34 53H55" strokeWidth={4} />
        <Path
          d="M27 35H60.5Q63.5 35 62.8 38L60.3 46.5Q59.5 49.5 56.5 49.5H31.5Q29.8 49.5 29.4 47.8Z"
          fill="white"
          stroke="none"
        />
        <Path
          d="M37.5 39.5L38.5 45M45 39.5V45M52.5 39.5L51.5 45"
          stroke="#FF9CBE"
          strokeWidth={2.4}
        />
      </G>
      <Circle cx={36} cy={60} r={4} fill="white" />
      <Circle cx={53} cy={60} r={4} fill="white" />
    </Icon>
  );
}
