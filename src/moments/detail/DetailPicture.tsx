import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { PictureOverlay, UploadedPicture } from '../card';
import { readPictureSize } from '../store';

/** The ratio that is used until the image has loaded. */
const USUAL_SIZE = { width: 16, height: 9 };

/** The image of a moment in full width. */
export function DetailPicture({ moment }: { moment: MomentItem }) {
  const { width, height } = readPictureSize(moment.image) ?? USUAL_SIZE;
  return (
    <View className="mt-3">
      <UploadedPicture
        moment={moment}
        size={{ width: '100%', aspectRatio: width / height }}
        contentFit="cover"
      />
      <PictureOverlay moment={moment} />
    </View>
  );
}
