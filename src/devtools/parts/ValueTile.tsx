/*
 * Shows a label above a shortened value, as a plain view or, if there is an `onPress`, as a button
 * with the same content.
 */
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Button } from '@/ui/kit';
import { truncateText } from './truncateText';

interface ValueTileProps {
  label: string;
  value?: string | number;
  lines?: number;
  /** Whether the tile is narrow, so that two tiles fit in one row. */
  isCompact?: boolean;
  onPress?: () => void;
}

const TILE_CLASS = 'min-h-11 items-start justify-center rounded-xl bg-text/5 px-3 py-2';

export function ValueTile({ label, value = '', lines = 3, isCompact, onPress }: ValueTileProps) {
  const className = cn(TILE_CLASS, isCompact ? 'min-w-[45%] flex-1' : 'w-full');
  // The value becomes text before the check for emptiness, so 0 is shown as "0", while a missing
  // or empty value is shown as "-". Text is selectable just in tiles that cannot be pressed.
  const texts = (
    <>
      <Text className="text-[12px] leading-4 text-text/70">{label}</Text>
      <Text
        selectable={!onPress}
        numberOfLines={lines}
        className="max-w-full text-[14px] leading-5 text-text"
      >
        {truncateText(String(value)) || '-'}
      </Text>
    </>
  );
  if (!onPress) return <View className={className}>{texts}</View>;
  return (
    <Button className={cn(className, 'flex-col gap-0')} onPress={onPress}>
      {texts}
    </Button>
  );
}
