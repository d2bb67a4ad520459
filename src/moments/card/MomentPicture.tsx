import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { readPictureSize } from '../store';
import { PictureOverlay } from './MomentStatusLine';
import { UploadedPicture } from './UploadedPicture';

/** The length of the longer side, in points. */
const LONGER_SIDE = 256;

const SQUARE = { width: 1, height: 1 };

/** The image of a moment in a list. The whole image is visible. */
export function MomentPicture({ moment }: { moment: MomentItem }) {
  const { width, height } = readPictureSize(moment.image) ?? SQUARE;
  const scale = LONGER_SIDE / Math.max(width, height);
  const size = { width: width * scale, height: height * scale };
  return (
    <View className="mt-3" style={size}>
      <UploadedPicture moment={moment} size={size} contentFit="contain" />
      <PictureOverlay moment={moment} />
    </View>
  );
}
