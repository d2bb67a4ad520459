import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { Picture } from '@/ui/icons';
import { Button, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { chooseImage } from '../../composer/actions/chooseImage';
import type { GroupAnalyticsInfo } from '../../message/MessageContext';

interface GroupActionMenuProps {
  chatId: string;
  onImageSelected: (uri: string) => void;
  groupInfo?: GroupAnalyticsInfo;
}

/** The panel that the "+" button opens in a group chat. */
export function GroupActionMenu({ chatId, onImageSelected, groupInfo }: GroupActionMenuProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const tileColor = rgbToHex(colorScheme === 'dark' ? colors.surfaceMuted : colors.surface);
  const addImage = async () => {
    sensorTrack.click('group_action_menu_click', {
      content_info: { content: 'image_upload' },
      group_info: groupInfo,
    });
    const uri = await chooseImage(chatId);
    if (uri) onImageSelected(uri);
  };
  return (
    <View
      className="flex-row rounded-[22px] px-6 py-5"
      style={{ backgroundColor: rgbToHex(colors.chatBackground) }}
    >
      <Button
        accessibilityLabel={t('图片')}
        className="w-[62px] flex-col gap-[7px] overflow-visible"
        onPress={addImage}
      >
        <View
          className="h-[62px] w-[62px] items-center justify-center rounded-[18px]"
          style={{ backgroundColor: tileColor }}
        >
          <Picture color={rgbToHex(colors.actionIcon)} />
        </View>
        <ThemedText type="sm" className="text-center text-text/80">
          {t('图片')}
        </ThemedText>
      </Button>
    </View>
  );
}
