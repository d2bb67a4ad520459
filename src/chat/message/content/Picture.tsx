import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import type { UserImageAction } from '@/model';
import { files } from '@/platform/files';
import { getStoredFileUrl } from '@/store/quotes';
import { ImageWithPreview } from '@/ui/kit';
import { HOLD_MS, useHold } from '../menu/hold';
import { useMessageContext } from '../MessageContext';

interface PictureProps {
  image: Pick<UserImageAction, 'qiniuUrl' | 'imageUri'>;
  onFail: () => void;
  /** Shown on top of the image. Must not catch presses. */
  children?: ReactNode;
}

const BOX = { width: 200, height: 200, borderRadius: 12 };

const getAddress = ({ qiniuUrl, imageUri }: PictureProps['image']): string | undefined =>
  qiniuUrl ? getStoredFileUrl(qiniuUrl) : imageUri && files.toLoadableUri(imageUri);

/** Tracks whether the image has failed to load. Another image starts over. */
export function usePictureState(image: PictureProps['image']) {
  const [failed, setFailed] = useState<string>();
  const address = getAddress(image);
  return { hasFailed: !address || failed === address, fail: () => setFailed(address) };
}

/** An image that the user has sent. A press opens the full-screen preview. */
export function Picture({ image, onFail, children }: PictureProps) {
  // `ImageWithPreview` declares this handler without parameters, but does pass the event on.
  const hold = useHold() as (() => void) | undefined;
  return (
    <View className="overflow-hidden rounded-xl bg-surface-muted">
      <ImageWithPreview
        source={getAddress(image)}
        // Without a key, a recycled row shows the previous message's image until the new one has
        // loaded.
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
