import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { Button } from '@/ui/kit';

interface PhotoThumbnailProps {
  uri: string;
  index: number;
  count: number;
  isCurrent: boolean;
  onPress: () => void;
  onRemove: () => void;
}

export function PhotoThumbnail({
  uri,
  index,
  count,
  isCurrent,
  onPress,
  onRemove,
}: PhotoThumbnailProps) {
  const { t } = useTranslation();
  const positionLabel = `${index + 1}/${count}`;
  return (
    <View>
      <Button
        accessibilityLabel={positionLabel}
        accessibilityState={{ selected: isCurrent }}
        aria-pressed={isCurrent}
        className="h-14 w-14 rounded-xl bg-text/10"
        onPress={onPress}
      >
        <Image
          source={uri}
          style={StyleSheet.absoluteFill}
          contentFit="cover"
          accessibilityLabel=""
        />
        {isCurrent ? (
          <View className="absolute inset-0 rounded-xl border-2 border-primary" />
        ) : null}
        <View className="absolute left-1 top-1 h-4 min-w-4 items-center justify-center rounded-full bg-black/60 px-1">
          <Text allowFontScaling={false} className="[font-size:10px] [line-height:12px] text-white">
            {index + 1}
          </Text>
        </View>
      </Button>
      {/* The touch area is larger than the visible icon. */}
      <Button
        accessibilityLabel={`${t('移除')} ${positionLabel}`}
        className="absolute -right-2 -top-2 h-9 w-9"
        onPress={onRemove}
      >
        <View className="h-5 w-5 items-center justify-center rounded-full bg-black/60">
          <Icon width={10} view={[10, 10]}>
            <Path d="M2 2l6 6M8 2l-6 6" stroke="#FFFFFF" strokeWidth={1.5} strokeLinecap="round" />
          </Icon>
        </View>
      </Button>
    </View>
  );
}
