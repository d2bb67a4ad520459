import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { getAvailableCallMinutes, useAssets, type AccountBalance } from '@/core/balance';
import { formatNumber } from '@/core/i18n/formats';
import {
  CallDurationConfirmModal,
  CallMinutesPackageList,
  useCallMinutesPackages,
} from '@/economy';
import { Coin } from '@/ui/icons';
import { BottomSheetWrapper, GradientButton, ThemedText } from '@/ui/kit';
import { CallMinutesPurchaseHeader } from './CallMinutesPurchaseHeader';
import {
  useCallMinutesPurchaseSheet,
  type CallMinutesPurchaseOptions,
} from './useCallMinutesPurchaseSheet';

interface VoiceCallRechargeSheetProps extends CallMinutesPurchaseOptions {
  show: boolean;
  onClose: () => void;
}

/** Sells call minutes to a user who has none left. The user cannot close the sheet with a swipe. */
export function VoiceCallRechargeSheet({ show, ...recharge }: VoiceCallRechargeSheetProps) {
  const { t } = useTranslation();
  return (
    <BottomSheetWrapper
      show={show}
      aria-label={t('时长充值')}
      enablePanDownToClose={false}
      onClose={recharge.onClose}
    >
      <Recharge {...recharge} />
    </BottomSheetWrapper>
  );
}

/** Returns how many free call minutes the user gets per day, whether they are used or not. */
const getDailyFreeMinutes = ({ dailyAssets = [] }: AccountBalance): number =>
  getAvailableCallMinutes({
    dailyAssets: dailyAssets.map((day) => ({ ...day, callMinutesUsed: 0 })),
  });

/** A separate component, so that prices are loaded only when the sheet opens. */
function Recharge({ onClose, ...call }: Omit<VoiceCallRechargeSheetProps, 'show'>) {
  const { t, i18n } = useTranslation();
  const { assets, balance } = useAssets();
  const packages = useCallMinutesPackages();
  const { chosen } = packages;
  const { isBusy, checkBalanceAndAsk, confirmation } = useCallMinutesPurchaseSheet(call);

  return (
    <>
      <CallMinutesPurchaseHeader
        freeMinutes={assets ? getDailyFreeMinutes(assets.asset) : 0}
        onClose={onClose}
      />
      <ScrollView className="w-full shrink grow-0">
        {/* Reserves the height of four packages, so that the layout does not jump when they are loaded. */}
        <View className="min-h-[146px] justify-center">
          <CallMinutesPackageList packages={packages} isCompact />
        </View>
      </ScrollView>
      <View className="min-h-14 flex-row items-center gap-1.5">
        <ThemedText type="md" className="text-text-muted">
          {t('余额')}
        </ThemedText>
        <Coin size={16} />
        <ThemedText style={{ fontFamily: 'Quicksand' }}>
          {assets ? formatNumber(balance, i18n.language) : '–'}
        </ThemedText>
      </View>
      <GradientButton
        className="w-full"
        text={t('确定')}
        disabled={!chosen}
        isBusy={isBusy}
        onPress={() => chosen && void checkBalanceAndAsk(chosen)}
      />
      <CallDurationConfirmModal
        visible={confirmation.isAsking}
        pirraPrice={confirmation.product?.price ?? 0}
        minutes={confirmation.product?.callMinutes ?? 0}
        isPurchasing={confirmation.isPurchasing}
        onClose={confirmation.cancel}
        onConfirm={() => void confirmation.confirm()}
      />
    </>
  );
}
