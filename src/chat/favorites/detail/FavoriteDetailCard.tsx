import { StyleSheet, View } from 'react-native';
import { cn } from '@/core/app';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { getContentKind, getSenderName } from '@/store/favorites';
import { formatListTimestamp, ThemedText } from '@/ui/kit';
import { rgbToRgba, useThemeContext } from '@/ui/theme';
import { FavoriteCardBackground } from '../backgrounds/FavoriteCardBackground';
import { CARD_BACKGROUNDS } from '../backgrounds/cardBackgrounds';
import { SenderAvatar } from '../cards/SenderAvatar';
import { ArrowShareIcon } from './ArrowShareIcon';
import { FavoriteDetailContent } from './FavoriteDetailContent';

const DecorativeLine = () => <View className="h-px w-3.5 bg-[#CBCBCB] dark:bg-[#BEBEBE]" />;

export function FavoriteDetailCard({ item }: { item: FavoriteItem }) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useThemeContext();
  const startOfToday = useStartOfToday();
  const kind = getContentKind(item);
  const isVoice = kind === 'voice';
  return (
    <View
      className={cn(
        'rounded-3xl border border-[#D2CACC66] bg-[#FFF5F8] p-[7px] dark:border-border/40 dark:bg-[#53484C]',
        !isVoice && 'min-h-[432px]',
      )}
      style={styles.shadow}
    >
      <View
        className={cn(
          'grow items-center justify-center overflow-hidden rounded-2xl border border-text/10 pb-6 dark:border-[#372A2E]',
          isVoice ? 'min-h-[330px]' : 'min-h-[345px]',
          kind !== 'image' && 'pt-6',
        )}
      >
        <FavoriteCardBackground kind={kind} variant="detail" />
        <FavoriteDetailContent item={item} />
        <View
          className={cn(
            'mt-6 flex-row items-center gap-2 rounded-full px-2',
            kind !== 'image' && CARD_BACKGROUNDS.detail,
          )}
        >
          <DecorativeLine />
          <ThemedText type="sm" className="text-text/70">
            {formatListTimestamp(item.createdAt, t, startOfToday)}
          </ThemedText>
          <DecorativeLine />
        </View>
      </View>
      <View className="min-h-[70px] flex-row items-center gap-2.5 px-2.5">
        <View className="h-11 w-11 items-center justify-center rounded-full border border-primary/40">
          <SenderAvatar item={item} size={40} />
        </View>
        <ThemedText numberOfLines={1} className="flex-1 font-medium">
          {getSenderName(item)}
        </ThemedText>
        <ArrowShareIcon
          color={colorScheme === 'dark' ? '#F1B1C166' : rgbToRgba(colors.textMuted, 0.3)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  shadow: { boxShadow: '0px 1px 12px rgba(0, 0, 0, 0.08)' },
});
