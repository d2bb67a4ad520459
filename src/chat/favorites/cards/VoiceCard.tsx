import { useState } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { ContextMenu, useMenuGestures, type PressPoint } from '@/ui/kit';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { CARD_BACKGROUNDS } from '../backgrounds/cardBackgrounds';
import { TranscriptMenuIcon } from '../../message/menu/menuIcons';
import { useTranscriptVisibility } from './useTranscriptVisibility';
import { VoicePill } from './VoicePill';

interface VoiceCardProps {
  item: FavoriteItem;
  variant?: 'list' | 'detail';
  textNumberOfLines?: number;
}

const TRANSCRIPT_CLASSES = 'rounded-xl border border-[#EADDD9] px-3 py-[7px] dark:border-white/10';

/** A voice message in the favourites. If the message has a transcript, a menu shows or hides it. */
export function VoiceCard({ item, variant = 'list', textNumberOfLines }: VoiceCardProps) {
  const { hasText, isShown, toggle } = useTranscriptVisibility(item);
  const isDetail = variant === 'detail';

  return (
    <View className={cn('gap-2', isDetail ? 'items-center' : 'items-start self-stretch pr-5')}>
      {hasText ? (
        <VoicePillWithMenu
          item={item}
          isTall={isDetail}
          isTranscriptShown={isShown}
          onToggleTranscript={toggle}
        />
      ) : (
        <VoicePill item={item} isTall={isDetail} />
      )}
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
    </View>
  );
}

interface VoicePillWithMenuProps {
  item: FavoriteItem;
  isTall: boolean;
  isTranscriptShown: boolean;
  onToggleTranscript: () => void;
}

/** The play button of a voice message. A long press or a right click opens the menu. */
function VoicePillWithMenu({
  item,
  isTall,
  isTranscriptShown,
  onToggleTranscript,
}: VoicePillWithMenuProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const [menuPosition, setMenuPosition] = useState<PressPoint>();
  const { onLongPress, ...otherGestures } = useMenuGestures(setMenuPosition);
  return (
    <>
      <View {...otherGestures}>
        <VoicePill item={item} isTall={isTall} onLongPress={onLongPress} />
      </View>
      {menuPosition ? (
        <ContextMenu
          label={t('语音')}
          at={menuPosition}
          items={[
            {
              text: t(isTranscriptShown ? '取消转文字' : '转文字'),
              icon: <TranscriptMenuIcon color={rgbToHex(colors.text)} />,
              onPress: onToggleTranscript,
            },
          ]}
          onClose={() => setMenuPosition(undefined)}
        />
      ) : null}
    </>
  );
}
