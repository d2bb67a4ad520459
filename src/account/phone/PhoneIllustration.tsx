import { Circle, Path, Rect } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

export const PhoneIllustration = () => (
  <Icon width={100} view={[100, 100]}>
    <Circle cx={50} cy={50} r={46} fill="#FF9CBE" fillOpacity={0.2} />
    <Rect
      x={32}
      y={16}
      width={36}
      height={66}
      rx={8}
      fill="white"
      stroke="#FF9CBE"
      strokeWidth={4}
    />
    <Path d="M45 23.5h10" stroke="#FF9CBE" strokeWidth={3} strokeLinecap="round" />
    <Circle cx={68} cy={68} r={15} fill="#F97FA8" />
    <Path
      d="M61.5 68.5l4.5 4.5 8.5-9"
      stroke="white"
      strokeWidth={3.6}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Icon>
);
