import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import type { UserImageAction } from '@/model';
import { files } from '@/platform/files';
import { storedObjectUrl } from '@/store/quotes';
import { ImageWithPreview } from '@/ui/kit';
import { HOLD_MS, useHold } from '../menu/hold';
import { useMessageContext } from '../MessageContext';

interface PictureProps {
  image: Pick<UserImageAction, 'qiniuUrl' | 'imageUri'>;
  onFail: () => void;
  /** Lies over the picture and lets presses through. */
  children?: ReactNode;
}

const BOX = { width: 200, height: 200, borderRadius: 12 };

const getAddress = ({ qiniuUrl, imageUri }: PictureProps['image']): string | undefined =>
  qiniuUrl ? storedObjectUrl(qiniuUrl) : imageUri && files.toLoadableUri(imageUri);

/** Whether a picture could not be had, for as long as it is the same one. */
export function usePictureState(image: PictureProps['image']) {
  const [failed, setFailed] = useState<string>();
  const address = getAddress(image);
  return { hasFailed: !address || failed === address, fail: () => setFailed(address) };
}

/** A picture of the user. A press shows all of it. */
export function Picture({ image, onFail, children }: PictureProps) {
  // The picture hands its press over, though it does not promise to.
  const hold = useHold() as (() => void) | undefined;
  return (
    <View className="overflow-hidden rounded-xl bg-surface-muted">
      <ImageWithPreview
        source={getAddress(image)}
        // A row that serves again would show the picture before until this one has come.
        recyclingKey={useMessageContext().message.id}
        style={BOX}
        contentFit="cover"
        cachePolicy="memory-disk"
        priority="high"
        onError={onFail}
        onLongPress={hold}
        delayLongPress={HOLD_MS}
      />
      {children}
    </View>
  );
}
