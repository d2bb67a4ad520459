import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import {
  getCustomStickersCategoryName,
  useRemoteStickers,
  type StickerCategory,
} from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { Arrow } from '@/ui/icons';
import { Button, openLink, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

type StickerListHeaderProps = Pick<StickerCategory, 'name' | 'author'>;

function StickerAuthor({ name, author }: StickerListHeaderProps) {
  const { colors } = useTheme();
  if (!author?.link) return null;
  const openAuthorPage = () => {
    sensorTrack.click('view_creater_click', {
      content_add_info: { id: name, type: 'STICKER' },
      content_info: { id: author.name ?? '', type: 'CREATER' },
    });
    openLink(author.link, author.name);
  };
  return (
    <Button
      accessibilityRole="link"
      accessibilityLabel={author.name || author.link}
      className="-my-2 min-h-8"
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={openAuthorPage}
    >
      <ThemedText type="sm" className="text-text/70">
        {author.name}
      </ThemedText>
      <Arrow size={10} color={rgbToHex(colors.textMuted)} />
    </Button>
  );
}

/** Shows how many custom stickers the user has, and how many are allowed. */
function CustomStickerCount() {
  const { stickerStats } = useRemoteStickers();
  if (!stickerStats) return null;
  const { currentCustomEmojis, maxCustomEmojis } = stickerStats;
  return (
    <ThemedText type="sm" className="text-text/70">
      {`(${currentCustomEmojis}/${maxCustomEmojis})`}
    </ThemedText>
  );
}

/** Shows the name of a sticker category, and its author or the number of custom stickers. */
export function StickerListHeader({ name, author }: StickerListHeaderProps) {
  const { t } = useTranslation();
  const isCustom = name === getCustomStickersCategoryName();
  return (
    <View className="min-h-[34px] flex-row items-center justify-between border-t border-text/10 px-3.5">
      <ThemedText type="sm" className={isCustom ? undefined : 'text-text/70'}>
        {isCustom ? t('添加单个表情') : name}
      </ThemedText>
      {isCustom ? <CustomStickerCount /> : <StickerAuthor name={name} author={author} />}
    </View>
  );
}
