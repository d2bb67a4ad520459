import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { PictureOverlay, UploadedPicture } from '../card';
import { readPictureSize } from '../store';

/** Of a picture that has not told its size yet. */
const USUAL_SIZE = { width: 16, height: 9 };

/** A moment's picture, as wide as the screen allows. */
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
