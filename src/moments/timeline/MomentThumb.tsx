import { Text, View } from 'react-native';
import type { MomentItem } from '@/model';
import { ImageWithPreview, usePictureTries } from '@/ui/kit';
import { toMomentPictureUri } from '../store';

const SIDE = 84;

/** What a notice is about: the moment's picture, else how it begins. */
export function MomentThumb({ moment }: { moment?: MomentItem }) {
  const uri = toMomentPictureUri(moment?.image);
  const { tries, hasFailed, fail } = usePictureTries();
  if (uri && !hasFailed) {
    return (
      <ImageWithPreview
        key={tries}
        source={uri}
        onError={fail}
        contentFit="cover"
        className="bg-surface-muted"
        style={{ width: SIDE, height: SIDE, borderRadius: 14 }}
      />
    );
  }
  return (
    <View
      pointerEvents="none"
      className="justify-center rounded-[14px] bg-primary/10 p-2"
      style={{ width: SIDE, height: SIDE }}
    >
      <Text numberOfLines={3} className="text-[12px] leading-[17px] text-text/80">
        {moment?.content}
      </Text>
    </View>
  );
}
