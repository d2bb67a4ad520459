import { Text, View } from 'react-native';
import type { MomentItem } from '@/model';
import { ImageWithPreview, useImageRetry } from '@/ui/kit';
import { getMomentImageUri } from '../store';

const SQUARE_SIZE = { width: 84, height: 84 };

/**
 * A preview of the moment that a notification is about: its image, or the beginning of its text.
 */
export function MomentThumbnail({ moment }: { moment?: MomentItem }) {
  const uri = getMomentImageUri(moment?.image);
  const { tries, hasFailed, fail } = useImageRetry();
  if (uri && !hasFailed) {
    return (
      <View className="overflow-hidden rounded-[14px] bg-surface-muted">
        <ImageWithPreview
          key={tries}
          source={uri}
          onError={fail}
          contentFit="cover"
          style={SQUARE_SIZE}
        />
      </View>
    );
  }
  return (
    <View
      pointerEvents="none"
      className="justify-center rounded-[14px] bg-primary/10 p-2"
      style={SQUARE_SIZE}
    >
      <Text numberOfLines={3} className="text-[12px] leading-[17px] text-text/80">
        {moment?.content}
      </Text>
    </View>
  );
}
