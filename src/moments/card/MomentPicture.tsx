import { useState } from 'react';
import { View } from 'react-native';
import type { MomentItem } from '@/model';
import { toMomentPictureUri } from '../store';
import { ReEditOverlay } from './MomentStatusLine';
import { UploadedPicture } from './UploadedPicture';

interface Size {
  width: number;
  height: number;
}

/** In points, of a picture's longer side. */
const LONGER_SIDE = 256;

/** A row that comes back has its height at once, or the list would jump under the finger. */
const knownSizes = new Map<string, Size>();

function fit({ width, height }: Size): Size {
  const scale = Math.min(LONGER_SIDE / width, LONGER_SIDE / height);
  return { width: width * scale, height: height * scale };
}

/** The whole picture of a moment in a list. */
export function MomentPicture({ moment }: { moment: MomentItem }) {
  const [size, setSize] = useState(
    () => knownSizes.get(moment.id) ?? { width: LONGER_SIDE, height: LONGER_SIDE },
  );
  const uri = toMomentPictureUri(moment.image);
  if (!uri) return null;
  return (
    <View className="mt-3" style={size}>
      <UploadedPicture
        uri={uri}
        size={size}
        contentFit="contain"
        onSize={(natural) => {
          const fitted = fit(natural);
          knownSizes.set(moment.id, fitted);
          setSize(fitted);
        }}
      />
      <ReEditOverlay moment={moment} />
    </View>
  );
}
