/*
 * Shows one background image across a card whose size comes from the panel, with a delete button
 * at the lower left. The card keeps no state: deleting only calls `onDelete`, and the parent
 * changes the list.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { resolveImageUri } from '@/core/media';
import { Delete } from '@/ui/icons';
import { Button, Picture } from '@/ui/kit';
import type { BackgroundPanelLayout } from './backgroundsLayout';

interface BackgroundCardProps {
  uri: string;
  /** The position of the image in the row, for screen readers, such as "2/3". */
  positionLabel: string;
  cardStyle: BackgroundPanelLayout['card'];
  onDelete: () => void;
}

/**
 * The picture's own label is empty, so the position is spoken with the delete button, which tells
 * the buttons of several cards apart.
 */
export function BackgroundCard({ uri, positionLabel, cardStyle, onDelete }: BackgroundCardProps) {
  const { t } = useTranslation();
  return (
    <View className="overflow-hidden" style={cardStyle}>
      <Picture
        showsErrorText
        source={resolveImageUri(uri)}
        style={StyleSheet.absoluteFill}
        accessibilityLabel=""
      />
      <Button
        accessibilityLabel={`${t('删除')} ${positionLabel}`}
        hitSlop={8}
        className="touch-target absolute bottom-3.5 left-3.5 h-10 w-10 overflow-visible rounded-[14px] bg-black/55"
        onPress={onDelete}
      >
        <Delete />
      </Button>
    </View>
  );
}
