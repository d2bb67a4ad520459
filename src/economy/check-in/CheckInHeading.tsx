import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { RichText } from '@/ui/rich-text';
import { rgbToHex, useTheme } from '@/ui/theme';

const FIRST_WEEK_REWARD_PIRRA = 617;

const BACKGROUND_COLORS = {
  light: ['#FFFFFF', '#FFE9F0'],
  dark: ['#5B444E', '#46333B'],
} as const;

/** Shows the total reward of the first seven days. */
export function CheckInHeading() {
  const { t } = useTranslation();
  const { colorScheme, colors } = useTheme();
  const color = colorScheme === 'light' ? '#FF6F9E' : rgbToHex(colors.primary);
  const content = t('新手超额签到奖励来袭！连续打卡 7 天，领取 {{count}} Pirra', {
    count: FIRST_WEEK_REWARD_PIRRA,
  }).replace(String(FIRST_WEEK_REWARD_PIRRA), `{{${color}:${FIRST_WEEK_REWARD_PIRRA}×2}}`);
  return (
    <View
      className="z-10 ml-[50px] min-h-[42px] max-w-[72%] justify-center self-start overflow-hidden rounded-[21px] py-1.5 pl-4 pr-3.5"
      style={{ boxShadow: '0 4px 10px #D8437A1F' }}
    >
      <LinearGradient colors={BACKGROUND_COLORS[colorScheme]} style={StyleSheet.absoluteFill} />
      <RichText content={content} themeTextType="sm" />
    </View>
  );
}
