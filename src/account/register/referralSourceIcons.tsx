import { Circle, Path, Rect } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { rgbToHex, useTheme } from '@/ui/theme';

interface ReferralSourceIconProps {
  isSelected: boolean;
}

const ICON_SIZE_PROPS = { width: 18, view: [24, 24] as [number, number] };

export function InstagramLogo({ isSelected }: ReferralSourceIconProps) {
  const color = isSelected ? 'white' : '#E1306C';
  return (
    <Icon {...ICON_SIZE_PROPS}>
      <Rect x={3} y={3} width={18} height={18} rx={5.5} stroke={color} strokeWidth={2.2} />
      <Circle cx={12} cy={12} r={4.2} stroke={color} strokeWidth={2.2} />
      <Circle cx={17} cy={7} r={1.5} fill={color} />
    </Icon>
  );
}

export const FacebookLogo = ({ isSelected }: ReferralSourceIconProps) => (
  <Icon {...ICON_SIZE_PROPS}>
    <Circle cx={12} cy={12} r={10} fill={isSelected ? 'white' : '#1877F2'} />
    <Path
      d="M13.3 22v-7.2h2.5l.5-3h-3V9.9c0-.9.4-1.6 1.7-1.6h1.4V5.7c-.4-.1-1.2-.2-2-.2-2.5 0-4 1.5-4 4v2.3H7.7v3h2.7V22z"
      fill={isSelected ? '#FF9CBE' : 'white'}
    />
  </Icon>
);

function useOptionTextColor(isSelected: boolean): string {
  const { colors } = useTheme();
  return isSelected ? 'white' : rgbToHex(colors.text);
}

export const TikTokLogo = ({ isSelected }: ReferralSourceIconProps) => (
  <Icon {...ICON_SIZE_PROPS}>
    <Path
      d="M13.5 3.5v11.8a3.7 3.7 0 1 1-3.7-3.7M13.5 3.5c.3 3 2.3 5 5.5 5.2"
      stroke={useOptionTextColor(isSelected)}
      strokeWidth={3}
      strokeLinecap="round"
    />
  </Icon>
);

export const ThreadsLogo = ({ isSelected }: ReferralSourceIconProps) => (
  <Icon {...ICON_SIZE_PROPS}>
    <Path
      d="M15.6 11.8c0 2.4-1.5 3.9-3.6 3.9s-3.6-1.6-3.6-3.8S9.9 8.2 12 8.2s3.6 1.5 3.6 3.6v1.7c0 1.3.8 2.2 2 2.2 1.7 0 2.9-1.5 2.9-4 0-4.8-3.5-8.2-8.5-8.2S3.5 7 3.5 12s3.5 8.5 8.5 8.5c1.7 0 3.2-.4 4.5-1.1"
      stroke={useOptionTextColor(isSelected)}
      strokeWidth={2.2}
      strokeLinecap="round"
    />
  </Icon>
);

export const PersonIcon = ({ isSelected }: ReferralSourceIconProps) => {
  const color = isSelected ? 'white' : '#8E7CC3';
  return (
    <Icon {...ICON_SIZE_PROPS}>
      <Circle cx={12} cy={8} r={4.5} fill={color} />
      <Path d="M3.5 20.5c0-4.5 3.5-7 8.5-7s8.5 2.5 8.5 7z" fill={color} />
    </Icon>
  );
};

export const GlobeIcon = ({ isSelected }: ReferralSourceIconProps) => (
  <Icon {...ICON_SIZE_PROPS}>
    <Circle cx={12} cy={12} r={9.5} fill={isSelected ? 'white' : '#58B4EC'} />
    <Path
      d="M12 2.5c3 2.6 4.2 5.8 4.2 9.5S15 18.9 12 21.5C9 18.9 7.8 15.7 7.8 12S9 5.1 12 2.5zM3 9h18M3 15h18"
      stroke={isSelected ? '#FF9CBE' : 'white'}
      strokeWidth={1.5}
    />
  </Icon>
);

export const PuzzleIcon = ({ isSelected }: ReferralSourceIconProps) => (
  <Icon {...ICON_SIZE_PROPS}>
    <Path
      d="M5 8h4.2c-.9-2.7.6-4.7 2.8-4.7S15.7 5.3 14.8 8H19v4.2c2.7-.9 4.2.6 4.2 2.6S21.7 18.3 19 17.4V21H5z"
      fill={isSelected ? 'white' : '#7CC576'}
    />
  </Icon>
);

/** An icon before the text field for a description. */
export const PencilIcon = () => (
  <Icon width={20} view={[24, 24]}>
    <Path d="M4 20l1.2-4.8L15.8 4.6l3.6 3.6L8.8 18.8z" fill="#FDCC5B" />
    <Path
      d="M15.8 4.6l1.5-1.5a1.8 1.8 0 0 1 2.5 0l1.1 1.1a1.8 1.8 0 0 1 0 2.5l-1.5 1.5z"
      fill="#FF8DB4"
    />
    <Path d="M4 20l1.2-4.8 3.6 3.6z" fill="#7A5A4A" />
  </Icon>
);
