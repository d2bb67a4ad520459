import { useState } from 'react';
import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { ImageWithPreview } from '@/ui/kit';
import { ReEditOverlay } from '../card';
import { toMomentPictureUri } from '../store';

/** Width to height, until the picture has told its own. */
const FIRST_RATIO = 16 / 9;

/** A moment's picture, as wide as the screen allows. */
export function DetailPicture({ moment }: { moment: MomentItem }) {
  const [ratio, setRatio] = useState(FIRST_RATIO);
  const uri = toMomentPictureUri(moment.image);
  if (!uri) return null;
  return (
    <View className="mt-3 overflow-hidden rounded-2xl bg-surface-muted">
      <ImageWithPreview
        source={uri}
        style={{ width: '100%', aspectRatio: ratio }}
        contentFit="cover"
        transition={0}
        onLoad={({ source }) => {
          if (source.width > 0 && source.height > 0) setRatio(source.width / source.height);
        }}
      />
      <ReEditOverlay moment={moment} />
    </View>
  );
}
