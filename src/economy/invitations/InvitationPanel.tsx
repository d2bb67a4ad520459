import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Copy } from '@/ui/icons';
import { BRIGHT_PINK_TEXT_CLASS, Button, GradientButton, ThemedText, useAppWidth } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { getTextScale } from '@/ui/theme/textScale';
import { RewardPanel } from './RewardPanel';
import { useOwnInvitation } from './useOwnInvitation';

const friendsImage = require('../../../assets/economy/check-in/invite-friends.png') as number;

const INVITE_REWARD_PIRRA = 100;
const NARROW_SCREEN_WIDTH = 360;
const EQUAL_WIDTH_CLASS = 'shrink grow basis-0';
const BUTTON_CLASS = 'min-h-11 w-full rounded-full px-1.5';
const LABEL_CLASS = 'text-center text-[13px] font-bold leading-[17px]';

/**
 * Shows the user's invitation code, with one button to copy the code and one to enter a friend's
 * code.
 */
export function InvitationPanel({ onEnterCode }: { onEnterCode: () => void }) {
  const { t } = useTranslation();
  // A large font size in the user's settings needs the same layout as a narrow screen.
  const isNarrow = useAppWidth() / getTextScale() < NARROW_SCREEN_WIDTH;
  const primary = rgbToHex(useTheme().colors.primary);
  const { invitation, copyCode } = useOwnInvitation();
  const code = invitation?.code;
  const [title, reward] =
    invitation && invitation.invitedCount > 0
      ? [
          t('已邀请{{count}}位好友注册', { count: invitation.invitedCount }),
          t('已获得{{count}} Pirra', { count: invitation.totalReward }),
        ]
      : [t('邀请好友注册'), t('一起获得 {{count}} Pirra！', { count: INVITE_REWARD_PIRRA })];

  return (
    <RewardPanel>
      <View className="min-h-[46px] pr-[122px]">
        <ThemedText role="heading" className="font-semibold">
          {title}
        </ThemedText>
        <ThemedText type="moment" className="font-semibold text-[#FF6F9E] dark:text-[#DCA5B8]">
          {reward}
        </ThemedText>
      </View>
      <View className="mt-3.5 flex-row gap-2.5">
        <View className={EQUAL_WIDTH_CLASS}>
          <Button
            text={t('填写邀请码')}
            className={cn(BUTTON_CLASS, 'border border-primary')}
            textClassName={cn(LABEL_CLASS, BRIGHT_PINK_TEXT_CLASS)}
            onPress={onEnterCode}
          />
        </View>
        <View className={EQUAL_WIDTH_CLASS}>
          <Image
            source={friendsImage}
            accessibilityLabel=""
            style={{ position: 'absolute', right: 0, top: -60, width: 116, height: 72 }}
          />
          <GradientButton
            text={t('复制邀请码')}
            disabled={!code}
            slot={
              // On narrow screens, leave out the icon, because the text needs the space.
              isNarrow ? undefined : (
                <View>
                  <Copy width={15} height={17} />
                </View>
              )
            }
            gradientColors={[primary, primary]}
            className={cn(BUTTON_CLASS, 'py-2', isNarrow ? 'px-2.5' : 'px-1')}
            textClassName={cn(LABEL_CLASS, isNarrow && 'text-[12px]')}
            onPress={copyCode}
          />
          {code ? (
            <View
              pointerEvents="none"
              className="absolute -top-[11px] right-1.5 rounded-full bg-[#FFF3F7] px-2.5 dark:bg-[#4A343D]"
              style={{ boxShadow: '0 1px 4px #D8437A2E' }}
            >
              <Text
                allowFontScaling={false}
                className={cn('[font-size:11px] [line-height:18px]', BRIGHT_PINK_TEXT_CLASS)}
                style={{ fontFamily: 'Quicksand', letterSpacing: 0.6 }}
              >
                {code}
              </Text>
            </View>
          ) : null}
        </View>
      </View>
    </RewardPanel>
  );
}
