import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useContact } from '@/roles/contacts';
import { Button, RedDot, useAppWidth } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import type { ActionMenuItem } from './actionTiles';
import { useRedDot } from './useRedDot';

const COLUMNS = 4;
/**
 * The minimum screen width, in points, for the regular padding. Narrower screens have less padding,
 * so that four tiles fit in a row.
 */
const MIN_WIDTH_FOR_REGULAR_PADDING = 360;

interface ChatActionMenuProps {
  contactId: string;
  tiles: readonly ActionMenuItem[];
  onImageSelected: (uri: string) => void;
}

/**
 * The panel behind the "+" button, with actions such as sending images, calling the role and buying
 * gifts.
 */
export function ChatActionMenu({ contactId, tiles, onImageSelected }: ChatActionMenuProps) {
  const { colors } = useTheme();
  const { contact } = useContact(contactId);
  const { markAsRead } = useRedDot();
  const isNarrow = useAppWidth() < MIN_WIDTH_FOR_REGULAR_PADDING;

  const pressTile = (tile: ActionMenuItem) => {
    const isGiftShop = tile.name === 'gift';
    sensorTrack.click('chat_menu_content_click', {
      content_info: { content: tile.name },
      ...(isGiftShop && contact
        ? { page_info: { id: contact.id, title: contact.name, type: 'ROLE' } }
        : {}),
    });
    const feature = tile.redDot ?? tile.formerRedDot;
    if (feature) markAsRead(feature);
    tile.onPress({ contactId, contact, onImageSelected });
  };

  const rowCount = Math.ceil(tiles.length / COLUMNS);
  const rows = Array.from({ length: rowCount }, (_, row) =>
    Array.from({ length: COLUMNS }, (_column, column) => tiles[row * COLUMNS + column]),
  );
  return (
    <View
      className={cn('gap-4 rounded-[22px] py-5', isNarrow ? '-mx-2 px-3' : 'px-6')}
      style={{ backgroundColor: rgbToHex(colors.chatBackground) }}
    >
      {rows.map((row, index) => (
        <View key={index} className="flex-row items-start justify-between">
          {row.map((tile, column) =>
            tile ? (
              <TileButton key={tile.name} tile={tile} onPress={() => pressTile(tile)} />
            ) : (
              <View key={column} className="w-16" />
            ),
          )}
        </View>
      ))}
    </View>
  );
}

function TileButton({ tile, onPress }: { tile: ActionMenuItem; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const tileColor = rgbToHex(colorScheme === 'dark' ? colors.surfaceMuted : colors.surface);
  return (
    <Button
      accessibilityLabel={t(tile.label)}
      className="w-16 flex-col gap-[7px] overflow-visible"
      onPress={onPress}
    >
      <View
        className="h-16 w-16 items-center justify-center rounded-[18px]"
        style={{ backgroundColor: tileColor }}
      >
        {tile.renderIcon(rgbToHex(colors.actionIcon), tileColor)}
        {tile.redDot ? <RedDot type={tile.redDot} className="absolute right-2 top-2" /> : null}
      </View>
      {/* Without this extra view, browsers limit the label to the width of the tile. */}
      <View className="w-[84px]">
        <Text
          numberOfLines={2}
          // Limits the text scale, so that long words fit in one line.
          maxFontSizeMultiplier={1.3}
          className="text-center text-[12px] leading-[14px] text-text/80 web:[font-size:min(0.75rem,15.6px)] web:[line-height:min(0.875rem,18.2px)]"
        >
          {t(tile.label)}
        </Text>
      </View>
    </Button>
  );
}
