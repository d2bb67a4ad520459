import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRemoteStickers } from '@/ai/stickers';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { StickerMessageContent } from '@/model';
import { ThemedActivityIndicator, ThemedText } from '@/ui/kit';

interface StickerProps {
  sticker?: Pick<StickerMessageContent, 'id' | 'name' | 'image'>;
  size?: number;
}

interface StickerImageProps {
  sticker: Pick<StickerMessageContent, 'id' | 'name'>;
  uri: string;
  size: number;
}

/** A sticker. If the message contains no image URL, looks up the URL in the sticker catalogue. */
export function Sticker({ sticker, size = 150 }: StickerProps) {
  if (!sticker) return null;
  // Use the image as the key, so that the loading state resets when the image changes.
  return sticker.image ? (
    <StickerImage key={sticker.image} sticker={sticker} uri={sticker.image} size={size} />
  ) : (
    <CatalogueSticker sticker={sticker} size={size} />
  );
}

/** Renders nothing while the catalogue is loading, or if the catalogue lacks the sticker. */
function CatalogueSticker({ sticker, size }: Omit<StickerImageProps, 'uri'>) {
  const uri = useRemoteStickers().findRemoteSticker(sticker)?.image;
  return uri ? <StickerImage key={uri} sticker={sticker} uri={uri} size={size} /> : null;
}

/** If the image cannot be loaded, shows an error, which stays until the component mounts again. */
function StickerImage({ sticker, uri, size }: StickerImageProps) {
  const { t } = useTranslation();
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  return (
    <View className="overflow-hidden rounded-[5px]" style={{ width: size, height: size }}>
      {state === 'failed' ? (
        <View className="flex-1 items-center justify-center bg-cancel/10">
          <ThemedText type="sm" className="text-text/70">
            {t('加载失败')}
          </ThemedText>
        </View>
      ) : (
        <>
          {state === 'loading' ? (
            <View className="flex-1 items-center justify-center bg-surface-muted">
              <ThemedActivityIndicator size="small" variant="muted" />
            </View>
          ) : null}
          <Image
            source={uri}
            style={StyleSheet.absoluteFill}
            contentFit="cover"
            cachePolicy="memory-disk"
            allowDownscaling
            transition={200}
            accessibilityLabel={sticker.name || t('[表情]')}
            onLoad={() => setState('loaded')}
            onError={() => setState('failed')}
          />
        </>
      )}
    </View>
  );
}
