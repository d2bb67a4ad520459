import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ImageWithPreview } from '@/ui/kit';
import { LONG_PRESS_DELAY_MS, useBubbleLongPress } from '../menu/bubbleLongPress';
import { useMessageContext } from '../MessageContext';

interface PictureProps {
  /** The URL of the image, as returned by `useImageLoadState`. */
  url?: string;
  onFail: () => void;
  /**
   * An element on top of the image. It must not receive touches, because the image handles them.
   */
  children?: ReactNode;
}

const IMAGE_STYLE = { width: 200, height: 200, borderRadius: 12 };

/** An image that the user has sent. A press opens the image in full screen. */
export function Picture({ url, onFail, children }: PictureProps) {
  const { message } = useMessageContext();
  const openMenu = useBubbleLongPress();
  return (
    <View className="overflow-hidden rounded-xl bg-surface-muted">
      <ImageWithPreview
        source={url}
        // The list reuses rows. With this key, a reused row does not show the previous message's
        // image while the new image is loading.
        recyclingKey={message.id}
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
