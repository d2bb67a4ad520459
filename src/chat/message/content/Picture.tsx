import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import type { UserImageAction } from '@/model';
import { files } from '@/platform/files';
import { getStoredFileUrl } from '@/store/quotes';
import { ImageWithPreview } from '@/ui/kit';
import { LONG_PRESS_DELAY_MS, useBubbleLongPress } from '../menu/bubbleLongPress';
import { useMessageContext } from '../MessageContext';

interface PictureProps {
  image: Pick<UserImageAction, 'qiniuUrl' | 'imageUri'>;
  onFail: () => void;
  /**
   * An element on top of the image. It must not receive touches, because the image handles them.
   */
  children?: ReactNode;
}

const IMAGE_STYLE = { width: 200, height: 200, borderRadius: 12 };

const getImageUrl = ({ qiniuUrl, imageUri }: PictureProps['image']): string | undefined =>
  qiniuUrl ? getStoredFileUrl(qiniuUrl) : imageUri && files.toLoadableUri(imageUri);

/**
 * Returns whether the image has failed to load, and a function that records a failure. The state
 * resets when the image changes.
 */
export function useImageLoadState(image: PictureProps['image']) {
  const [failedUrl, setFailedUrl] = useState<string>();
  const address = getImageUrl(image);
  return {
    hasFailed: !address || failedUrl === address,
    markAsFailed: () => setFailedUrl(address),
  };
}

/** An image that the user has sent. A press opens the image in full screen. */
export function Picture({ image, onFail, children }: PictureProps) {
  // `ImageWithPreview` declares `onLongPress` without parameters, but passes the event, which
  // `openMenu` needs. The handler therefore needs a cast.
  const openMenu = useBubbleLongPress() as (() => void) | undefined;
  return (
    <View className="overflow-hidden rounded-xl bg-surface-muted">
      <ImageWithPreview
        source={getImageUrl(image)}
        // The list reuses rows. With this key, a reused row does not show the previous message's
        // image while the new image is loading.
        recyclingKey={useMessageContext().message.id}
        style={IMAGE_STYLE}
        contentFit="cover"
        cachePolicy="memory-disk"
        priority="high"
        onError={onFail}
        onLongPress={openMenu}
        delayLongPress={LONG_PRESS_DELAY_MS}
      />
      {children}
    </View>
  );
}
