import { Image } from 'expo-image';
import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useAssets } from '@/core/balance';
import { formatNumber } from '@/core/i18n/formats';
import { formatExpireAt } from '@/core/i18n/timeLabels';
import { Coin } from '@/ui/icons';
import { Button, useAppWidth } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { ExpiringBalanceLabel } from './ExpiringBalanceLabel';
import { RemainingVoiceClonesAndCallMinutes } from './RemainingVoiceClonesAndCallMinutes';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/wallet/wallet-card-bg.png') as number,
  dark: require('../../../assets/economy/wallet/wallet-card-bg-dark.png') as number,
};

/** The width of the free area to the left of the coins, as a fraction of the image's width. */
const TITLE_WIDTH_RATIO = 0.4;
const MAX_FONT_SIZE = 28;
/** The width of the word "Pirra" and the space next to it, as a multiple of the font size. */
const CURRENCY_NAME_WIDTH_PER_FONT_SIZE = 2.7;

/**
 * Returns the largest font size at which the wallet's title fits beside the coins in the image.
 * Estimates the width of the title from its characters.
 */
function getTitleFontSize(titleWithoutCurrencyName: string, availableWidth: number): number {
  const width = [...titleWithoutCurrencyName].reduce(
    (sum, character) => sum + (character > 'ÿ' ? 1 : 0.53),
    CURRENCY_NAME_WIDTH_PER_FONT_SIZE,
  );
  return Math.min(MAX_FONT_SIZE, Math.floor(availableWidth / width));
}

/**
 * The title of the wallet. The word "Pirra" has a different font. Its position in the title depends
 * on the language.
 */
function WalletTitle() {
  const { t } = useTranslation();
  const availableWidth = useAppWidth() * TITLE_WIDTH_RATIO;
  const [before = '', after = ''] = t('Pirra钱包')
    .split('Pirra')
    .map((part) => part.trim());
  return (
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      className="shrink font-medium text-[#FF80AB] [line-height:34px]"
      style={{ fontSize: getTitleFontSize(before + after, availableWidth) }}
    >
      {before && `${before} `}
      <Text style={{ fontFamily: 'Quicksand' }}>Pirra</Text>
      {after && ` ${after}`}
    </Text>
  );
}

/**
 * Shows the user's balance in Pirra (the in-app currency), and the remaining voice clones and call
 * minutes.
 */
export function WalletCard() {
  const { t, i18n } = useTranslation();
  const { colorScheme } = useTheme();
  const { assets, balance, timedBalanceExpireAt } = useAssets();
  const expiryDate = formatExpireAt(timedBalanceExpireAt);

  return (
    <View className="mt-[5px] gap-3 p-9">
      {/* The colour of the card, visible until the image has loaded. */}
      <View className="absolute inset-x-[4.1%] inset-y-[5.1%] rounded-[30px] bg-[#FFDDE7] dark:bg-[#433136]" />
      <Image
        source={BACKGROUND_IMAGES[colorScheme]}
        accessibilityLabel=""
        contentFit="fill"
        style={StyleSheet.absoluteFill}
      />
      <View className="flex-row items-center justify-between gap-3">
        <WalletTitle />
        <Button
          text={t('账单')}
          hitSlop={8}
          className="touch-target min-h-7 overflow-visible rounded-full bg-primary/80 px-4 py-1"
          textClassName="text-[14px] leading-5 text-white"
          onPress={() => router.navigate('/more/bill')}
        />
      </View>
      <View className="min-h-[34px] flex-row items-end gap-3">
        {expiryDate ? <ExpiringBalanceLabel expiryDate={expiryDate} /> : null}
        <View className="ml-auto flex-row items-center gap-1.5">
          <Coin size={24} />
          <Text
            className="text-[28px] leading-[34px] text-black dark:text-text"
            style={{ fontFamily: 'Quicksand' }}
          >
            {assets ? formatNumber(balance, i18n.language) : '–'}
          </Text>
        </View>
      </View>
      <RemainingVoiceClonesAndCallMinutes />
    </View>
  );
}
