import { Path, Rect } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { usePrimaryColor } from '../iconColors';
import { bar } from '../shapes';

const minus = bar(11, 15, 21, 15, 2);
const plus = minus + bar(16, 10, 16, 20, 2);

function StepperIcon({ color, width = 32, height = 30, sign }: IconProps & { sign: string }) {
  const fill = usePrimaryColor(color);
  return (
    <Icon width={width} height={height} view={[32, 30]}>
      <Rect width={32} height={30} rx={10} fill={fill} fillOpacity={0.2} />
      <Path d={sign} fill={fill} />
    </Icon>
  );
}

export const AddIcon = (props: IconProps) => <StepperIcon {...props} sign={plus} />;
export const MinusIcon = (props: IconProps) => <StepperIcon {...props} sign={minus} />;
