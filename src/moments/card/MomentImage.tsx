import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { getImageSize } from '../store';
import { ImageStatusOverlay } from './MomentStatusLine';
import { UploadedMomentImage } from './UploadedMomentImage';

/** The length of the image's longer side, in points. */
const LONGER_SIDE_LENGTH = 256;

const DEFAULT_IMAGE_SIZE = { width: 1, height: 1 };

/** The image of a post in a list. Shows the whole image, without cropping. */
export function MomentImage({ moment }: { moment: MomentItem }) {
  const { width, height } = getImageSize(moment.image) ?? DEFAULT_IMAGE_SIZE;
  const scale = LONGER_SIDE_LENGTH / Math.max(width, height);
  const size = { width: width * scale, height: height * scale };
  return (
    <View className="mt-3" style={size}>
      <UploadedMomentImage moment={moment} size={size} contentFit="contain" />
      <ImageStatusOverlay moment={moment} />
    </View>
  );
}
