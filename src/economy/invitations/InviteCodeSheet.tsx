import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Coin } from '@/ui/icons';
import { BottomSheetWrapper, GradientButton, ThemedInput, ThemedText } from '@/ui/kit';
import type { useInviteCodeSheet } from './useInviteCodeSheet';

const INVITE_REWARD_PIRRA = 100;

/**
 * The sheet on which a new user enters a friend's invitation code to get free Pirra (the app's
 * currency).
 */
export function InviteCodeSheet({ claim: form }: { claim: ReturnType<typeof useInviteCodeSheet> }) {
  const { t } = useTranslation();
  return (
    <BottomSheetWrapper
      show={form.isOpen}
      title={t('新用户有礼')}
      enablePanDownToClose
      onClose={form.close}
    >
      {form.isClaimed ? (
        <ThemedText type="moment" className="px-2 py-8 text-center text-text/70">
          {t('你已经使用过邀请码奖励了，喜欢的话邀请更多朋友吧！')}
        </ThemedText>
      ) : (
        <View className="w-full gap-4 px-2 pt-2">
          <ThemedText type="comment" className="text-text/70">
            {t(
              '每人只能填一次，填写后即可获得100Pirra，之后可邀请别人填你的邀请码，以获得更多Pirra奖励。',
            )}
          </ThemedText>
          <ThemedInput
            value={form.code}
            placeholder={t('输入邀请码')}
            accessibilityLabel={t('邀请码')}
            autoCapitalize="characters"
            autoCorrect={false}
            autoComplete="off"
            className="min-h-[52px] rounded-[20px] bg-text/5 px-4 text-center text-[18px]"
            onChangeText={form.changeCode}
            onSubmitEditing={() => void form.claim()}
          />
          <GradientButton
            accessibilityLabel={`${t('领取')} ${INVITE_REWARD_PIRRA} Pirra`}
            text={String(INVITE_REWARD_PIRRA)}
            slot={
              <>
                <Text className="text-[18px] font-semibold leading-6 text-white">{t('领取')}</Text>
                <View>
                  <Coin size={20} />
                </View>
              </>
            }
            isBusy={form.isClaiming}
            className="w-full py-3.5"
            textClassName="text-[18px]"
            onPress={() => void form.claim()}
          />
        </View>
      )}
    </BottomSheetWrapper>
  );
}
