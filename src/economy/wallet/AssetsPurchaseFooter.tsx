import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, GradientButton, openWebView, useMoveToastsAboveBottomView } from '@/ui/kit';
import type { AssetsPurchaseAction } from './purchaseAction';

const BUTTON_COLORS = ['#FF9FBC', '#FF6F9E'] as const;

/**
 * The purchase button at the bottom of the wallet, with a link to the terms of payment. The button
 * looks the same while it is disabled, which normally lasts only a moment.
 */
export function AssetsPurchaseFooter({ action }: { action: AssetsPurchaseAction }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useMoveToastsAboveBottomView(height);
  const label = action.label || t('立即购买');
  return (
    <View
      className="px-4 pt-3"
      style={{ paddingBottom: bottom + 6 }}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
    >
      <GradientButton
        accessibilityLabel={label}
        // Use `slot`, because the colour of `text` would change while the button is disabled.
        slot={<Text className="text-[18px] font-semibold leading-6 text-white">{label}</Text>}
        disabled={action.disabled}
        gradientColors={BUTTON_COLORS}
        disabledGradientColors={BUTTON_COLORS}
        className="min-h-[54px] w-full gap-0 py-3"
        onPress={action.onPress}
      />
      <Button
        accessibilityRole="link"
        text={action.hint || t('*付费后仅限在本App内使用，查看《付费服务协议》')}
        className="min-h-11 w-full py-2"
        textClassName="text-center text-[11px] font-normal leading-4 text-text/70"
        onPress={() => openWebView('charge')}
      />
    </View>
  );
}
