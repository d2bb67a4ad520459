import { Pressable, Text, View } from 'react-native';
import { Circle, Rect } from 'react-native-svg';
import { cn } from '@/core/app';
import { Selected, UnSelected } from '@/ui/icons';
import { Icon } from '@/ui/icons/Icon';
import { useAppWidth } from '@/ui/kit';
import type { ColorScheme } from '@/ui/theme';

/** Fixed colours, because the previews must look the same in every theme. */
const PREVIEW_COLORS = {
  light: {
    background: '#F4F4F4',
    avatar: '#FFFFFF',
    header: '#FFFFFF',
    row: '#FFFFFF',
    content: '#F1F1F1',
  },
  dark: {
    background: '#090909',
    avatar: '#292929',
    header: '#252525',
    row: '#202020',
    content: '#121212',
  },
} as const;

/** Shows the chat list in miniature, in the colours of the scheme. */
function ColorSchemePreview({ scheme, width }: { scheme: ColorScheme; width: number }) {
  const { background, avatar, header, row, content } = PREVIEW_COLORS[scheme];
  return (
    <Icon width={width} height={(width * 210) / 130} view={[130, 210]}>
      <Rect width={130} height={210} rx={18} fill={background} />
      <Circle cx={24} cy={26} r={11} fill={avatar} />
      <Rect x={42} y={17} width={52} height={7} rx={3.5} fill={header} />
      <Rect x={42} y={29} width={32} height={6} rx={3} fill={header} />
      <Rect x={12} y={50} width={106} height={40} rx={10} fill={row} />
      <Rect x={22} y={61} width={70} height={6} rx={3} fill={content} />
      <Rect x={22} y={73} width={46} height={6} rx={3} fill={content} />
      <Rect x={12} y={98} width={106} height={40} rx={10} fill={row} />
      <Rect x={22} y={109} width={60} height={6} rx={3} fill={content} />
      <Rect x={22} y={121} width={78} height={6} rx={3} fill={content} />
      <Rect x={12} y={146} width={106} height={52} rx={10} fill={row} />
    </Icon>
  );
}

interface ColorSchemeOptionProps {
  scheme: ColorScheme;
  label: string;
  selected: boolean;
  selectedColor: string;
  unselectedColor: string;
  onPress: () => void;
}

export function ColorSchemeOption({
  scheme,
  label,
  selected,
  selectedColor,
  unselectedColor,
  onPress,
}: ColorSchemeOptionProps) {
  const previewWidth = useAppWidth() < 360 ? 104 : 122;
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={label}
      aria-checked={selected}
      hitSlop={8}
      onPress={onPress}
      className="items-center gap-4 rounded-3xl"
    >
      <View
        className="rounded-3xl border-2 p-[5px]"
        style={{ borderColor: selected ? selectedColor : 'transparent' }}
      >
        <View className="overflow-hidden rounded-[18px] border border-text/10">
          <ColorSchemePreview scheme={scheme} width={previewWidth} />
        </View>
      </View>
      <View className="flex-row items-center gap-[7px]">
        {selected ? (
          <Selected width={16} height={16} color={selectedColor} />
        ) : (
          <UnSelected width={16} height={16} color={unselectedColor} />
        )}
        <Text className={cn('text-[15px] leading-5 text-text', selected && 'font-medium')}>
          {label}
        </Text>
      </View>
    </Pressable>
  );
}
