import { Circle, Path, Rect } from 'react-native-svg';
import { Icon } from '../Icon';

const initial = (
  <Path
    d="M15.3 24.8V17.6H17.6A2.2 2.2 0 0 1 17.6 22H15.3"
    stroke="#ffffff"
    strokeWidth={1.5}
    strokeLinecap="round"
    strokeLinejoin="round"
  />
);

const createClosedEnvelope = (paper: string, lid: string, coin: string) =>
  function ClosedEnvelope() {
    return (
      <Icon width={34} height={42} view={[34, 42]}>
        <Rect width={34} height={42} rx={6} fill={paper} />
        <Path d="M0 6Q0 0 6 0H28Q34 0 34 6V16Q17 27 0 16Z" fill={lid} />
        <Circle cx={17} cy={21} r={7} fill={coin} />
        {initial}
      </Icon>
    );
  };

/** A closed red envelope with a gold coin. */
export const IssuedRedPacketSvg = createClosedEnvelope('#E14949', '#FA5151', '#FFCF33');

/** A grey envelope for expired red packets. */
export const ExpiredRedPacketSvg = createClosedEnvelope('#7E7E7E', '#8C8C8C', '#D4D4D4');

/** An opened red envelope with half of its coin visible. */
export const ClaimedRedPacketSvg = () => (
  <Icon width={34} height={42} view={[34, 42]}>
    <Rect width={34} height={42} rx={6} fill="#EE7B65" />
    <Path d="M0 15V6Q0 0 6 0H28Q34 0 34 6V15Q17 3 0 15Z" fill="#ffffff" fillOpacity={0.35} />
    <Circle cx={17} cy={15} r={7.5} fill="#F6D49A" />
    <Path d="M0 16Q17 30 34 16V36Q34 42 28 42H6Q0 42 0 36Z" fill="#EE7B65" />
    <Path d="M0 16Q17 30 34 16" stroke="#ffffff" strokeOpacity={0.35} />
  </Icon>
);

/** A cross in a golden circle, for the button that closes a red packet. */
export const RedPacketModalCloseSvg = () => (
  <Icon width={46} view={[46, 46]}>
    <Circle cx={23} cy={23} r={20} stroke="#D9AF67" strokeWidth={2} />
    <Path
      d="M16.5 16.5L29.5 29.5M29.5 16.5L16.5 29.5"
      stroke="#D9AF67"
      strokeWidth={2}
      strokeLinecap="round"
    />
  </Icon>
);
