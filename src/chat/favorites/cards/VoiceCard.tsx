import { useState, type SyntheticEvent } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { getMenuGestureProps, PressMenu, type PressPoint } from '@/ui/kit';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { CARD_BACKGROUNDS } from '../backgrounds/cardBackgrounds';
import { TranscriptMenuIcon } from '../../message/menu/menuIcons';
import { useTranscript } from './useTranscript';
import { VoicePill } from './VoicePill';

interface VoiceCardProps {
  item: FavoriteItem;
  variant?: 'list' | 'detail';
  textNumberOfLines?: number;
}

const TRANSCRIPT_CLASSES = 'rounded-xl border border-[#EADDD9] px-3 py-[7px] dark:border-white/10';

/**
 * Stops right clicks from reaching the surrounding card, which would otherwise open its own menu,
 * too.
 */
const STOP_CONTEXT_MENU: object = {
  onContextMenu: (event: SyntheticEvent) => event.stopPropagation(),
};

/** A voice message in the favourites. Its menu shows or hides the transcript. */
export function VoiceCard({ item, variant = 'list', textNumberOfLines }: VoiceCardProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const { hasText, isShown, toggle } = useTranscript(item);
  const [menuPosition, setMenuPosition] = useState<PressPoint>();
  const { onLongPress, ...webProps } = getMenuGestureProps(setMenuPosition);
  const isDetail = variant === 'detail';

  return (
    <View className={cn('gap-2', isDetail ? 'items-center' : 'items-start self-stretch pr-5')}>
      <View {...(hasText ? STOP_CONTEXT_MENU : undefined)}>
        <View {...(hasText ? webProps : undefined)}>
          <VoicePill
            item={item}
            isTall={isDetail}
            onLongPress={hasText ? onLongPress : undefined}
          />
        </View>
      </View>
      {hasText && isShown ? (
        <View className={cn(TRANSCRIPT_CLASSES, CARD_BACKGROUNDS[variant])}>
          <Text
            numberOfLines={textNumberOfLines}
            className={cn(
              'text-text/60',
              isDetail ? 'text-[14px] leading-5' : 'text-[12px] leading-4',
            )}
          >
            {item.content}
          </Text>
        </View>
      ) : null}
      {menuPosition ? (
        <PressMenu
          label={t('语音')}
          at={menuPosition}
          items={[
            {
              text: t(isShown ? '取消转文字' : '转文字'),
              icon: <TranscriptMenuIcon color={rgbToHex(colors.text)} />,
              onPress: toggle,
            },
          ]}
          onClose={() => setMenuPosition(undefined)}
        />
      ) : null}
    </View>
  );
}
