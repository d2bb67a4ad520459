import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useContact } from '@/roles/contacts';
import { Button, RedDot, useColumnWidth } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import type { ActionTile } from './actionTiles';
import { useRedDot } from './useRedDot';

const COLUMNS = 4;
/** Where the screen is narrower, the four tiles need the room beside them. */
const USUAL_WIDTH = 360;

interface ChatActionMenuProps {
  contactId: string;
  tiles: readonly ActionTile[];
  onImageSelected: (uri: string) => void;
}

/** The panel of the "+": what the user can do in a chat with a role beside writing. */
export function ChatActionMenu({ contactId, tiles, onImageSelected }: ChatActionMenuProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const { contact } = useContact(contactId);
  const { markAsRead } = useRedDot();
  const isNarrow = useColumnWidth() < USUAL_WIDTH;
  const tileColor = rgbToHex(colorScheme === 'dark' ? colors.surfaceMuted : colors.surface);

  const press = (tile: ActionTile) => {
    const role = tile.name === 'gift' &&
      contact && { page_info: { id: contact.id, title: contact.name, type: 'ROLE' } };
    sensorTrack.click('chat_menu_content_click', { content_info: { content: tile.name }, ...role });
    if (tile.marks) markAsRead(tile.marks);
    tile.press({ contactId, contact, onImageSelected });
  };

  const rows = Array.from({ length: Math.ceil(tiles.length / COLUMNS) }, (_, row) =>
    Array.from({ length: COLUMNS }, (_, column) => tiles[row * COLUMNS + column]),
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
              <Button
                key={tile.name}
                accessibilityLabel={t(tile.label)}
                className="w-16 flex-col gap-[7px] overflow-visible"
                onPress={() => press(tile)}
              >
                <View
                  className="h-16 w-16 items-center justify-center rounded-[18px]"
                  style={{ backgroundColor: tileColor }}
                >
                  {tile.drawIcon(rgbToHex(colors.actionIcon), tileColor)}
                  {tile.hasDot && tile.marks ? (
                    <RedDot type={tile.marks} className="absolute right-2 top-2" />
                  ) : null}
                </View>
                {/* A browser keeps a text of its own no wider than the tile. */}
                <View className="w-[84px]">
                  <Text
                    numberOfLines={2}
                    // In larger letters a single word would break.
                    maxFontSizeMultiplier={1.3}
                    className="text-center text-[12px] leading-[14px] text-text/80 web:[font-size:min(0.75rem,15.6px)] web:[line-height:min(0.875rem,18.2px)]"
                  >
                    {t(tile.label)}
                  </Text>
                </View>
              </Button>
            ) : (
              <View key={column} className="w-16" />
            ),
          )}
        </View>
      ))}
    </View>
  );
}
