import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { StickerAction } from '@/model';
import { ThemedActivityIndicator, ThemedText } from '@/ui/kit';

interface StickerProps {
  sticker: Pick<StickerAction, 'id' | 'name' | 'image'>;
  size?: number;
}

export function Sticker({ sticker, size = 150 }: StickerProps) {
  const { t } = useTranslation();
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  if (!sticker.image) return null;

  return (
    <View className="overflow-hidden rounded-[5px]" style={{ width: size, height: size }}>
      {state === 'failed' ? (
        <View className="flex-1 items-center justify-center bg-cancel/10">
          <ThemedText type="sm" className="text-text-muted">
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
            source={sticker.image}
            style={StyleSheet.absoluteFill}
            contentFit="cover"
            cachePolicy="memory-disk"
            recyclingKey={sticker.id}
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
