import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { BRIGHT_PINK_TEXT_CLASS, Button, Navbar } from '@/ui/kit';
import { AssetsPurchaseFooter } from './AssetsPurchaseFooter';
import { CallDurationTabContent } from './call-minutes/CallDurationTabContent';
import { createDefaultAction } from './purchaseAction';
import { WalletCard } from './WalletCard';

/**
 * Reports a page view whenever the wallet is shown. In analytics, all purchases during one visit
 * have the same session id, so clear the id only when the wallet closes.
 */
function useTrackWalletPageView(): void {
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/more/assets');
      const session_id = sensorTrack.session_id || sensorTrack.updateSessionId();
      sensorTrack.pageView({ payment_info: { session_id, type: 'pirra' } });
    }, []),
  );
  useEffect(() => () => sensorTrack.clearSessionId(), []);
}

/** Call minutes are the only category so far, so their tab is always selected. */
function CategoryTabs() {
  const { t } = useTranslation();
  return (
    <View role="tablist" className="flex-row px-5">
      <Button
        accessibilityRole="tab"
        aria-selected
        text={t('语音通话')}
        className="min-h-11 items-end border-b-2 border-primary pb-1.5"
        textClassName={cn('text-[16px] leading-6', BRIGHT_PINK_TEXT_CLASS)}
        onPress={() =>
          sensorTrack.click('charge_category_click', { content_info: { content: 'voice_call' } })
        }
      />
    </View>
  );
}

/** The wallet screen. Shows what the user owns, and sells call minutes. */
export function Assets() {
  const { t } = useTranslation();
  // The purchase button is in the footer, which does not scroll. The selected tab reports what the
  // button sells.
  const [purchaseAction, setPurchaseAction] = useState(createDefaultAction);
  useTrackWalletPageView();

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('Pirra钱包')} />
      <ScrollView className="flex-1" contentContainerClassName="pb-4">
        <WalletCard />
        <CategoryTabs />
        <View className="px-4 pt-4">
          <CallDurationTabContent onPurchaseActionChange={setPurchaseAction} />
        </View>
      </ScrollView>
      <AssetsPurchaseFooter action={purchaseAction} />
    </View>
  );
}
