import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { resolveImageUri } from '@/core/media';
import { Blur } from '@/ui/kit';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { CommunityHeader } from '../components';
import { CommunityAuthorAvatar, communityAuthorNameClassName } from '../post';

const defaultImage = require('../../../assets/images/icon.png') as number;

interface CommunityProfileHeroProps {
  name: string;
  /** A URL, a file name, or a bundled image. */
  avatar?: string | number;
  kind?: 'user' | 'role';
  onBack?: () => void;
  onRefresh?: () => void;
  onSettings?: () => void;
  refreshing?: boolean;
}

/** The header of an author's page, with a large avatar and name. */
export function CommunityProfileHero({
  name,
  avatar,
  kind = 'user',
  ...header
}: CommunityProfileHeroProps) {
  const { colors, colorScheme } = useTheme();
  const isRole = kind === 'role';
  const gradientColors =
    colorScheme === 'dark'
      ? (['rgba(0, 0, 0, 0.4)', '#000000'] as const)
      : ([rgbToRgba(colors.surface, isRole ? 0 : 0.4), rgbToHex(colors.surface)] as const);
  return (
    <View className="h-64 bg-surface dark:bg-black">
      <View aria-hidden pointerEvents="none" className="absolute inset-x-0 top-0 h-[170px]">
        <Image
          source={(typeof avatar === 'string' ? resolveImageUri(avatar) : avatar) || defaultImage}
          contentFit="cover"
          style={StyleSheet.absoluteFill}
          accessibilityLabel=""
        />
        <Blur tint={colorScheme} intensity={isRole ? 8 : 18} style={StyleSheet.absoluteFill} />
        <LinearGradient colors={gradientColors} style={StyleSheet.absoluteFill} />
      </View>
      <CommunityHeader transparent title="" {...header} />
      <View className="absolute inset-x-4 bottom-5 flex-row items-center gap-4">
        <CommunityAuthorAvatar
          uri={avatar}
          name={name}
          kind={kind}
          size={80}
          className="bg-surface"
        />
        <Text
          role="heading"
          numberOfLines={2}
          className={cn(
            'shrink text-[20px] font-semibold leading-7',
            communityAuthorNameClassName(kind),
          )}
        >
          {name}
        </Text>
      </View>
    </View>
  );
}
