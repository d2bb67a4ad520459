import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { ImageStatusOverlay, UploadedMomentImage } from '../card';
import { getImageSize } from '../store';

/** The aspect ratio that is used until the image has loaded. */
const DEFAULT_ASPECT_RATIO = { width: 16, height: 9 };

/**
 * Shows the image of a moment (a post in the feed) at full width. An overlay shows whether the
 * image is still being processed.
 */
export function MomentDetailImage({ moment }: { moment: MomentItem }) {
  const { width, height } = getImageSize(moment.image) ?? DEFAULT_ASPECT_RATIO;
  return (
    <View className="mt-3">
      <UploadedMomentImage
        moment={moment}
        size={{ width: '100%', aspectRatio: width / height }}
        contentFit="cover"
      />
      <ImageStatusOverlay moment={moment} />
    </View>
  );
}
