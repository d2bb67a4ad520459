import { useState } from 'react';
import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { ReEditOverlay, UploadedPicture } from '../card';
import { toMomentPictureUri } from '../store';

/** Width to height, until the picture has told its own. */
const FIRST_RATIO = 16 / 9;

/** A moment's picture, as wide as the screen allows. */
export function DetailPicture({ moment }: { moment: MomentItem }) {
  const [ratio, setRatio] = useState(FIRST_RATIO);
  const uri = toMomentPictureUri(moment.image);
  if (!uri) return null;
  return (
    <View className="mt-3">
      <UploadedPicture
        uri={uri}
        size={{ width: '100%', aspectRatio: ratio }}
        contentFit="cover"
        onSize={({ width, height }) => setRatio(width / height)}
      />
      <ReEditOverlay moment={moment} />
    </View>
  );
}
