import { View } from 'react-native';
import { Path } from 'react-native-svg';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { EndedCallMessageContent } from '@/model';
import { getCallRecordLabel } from '@/roles/unread';
import { isUserWhiteTextTheme } from '@/ui/bubbles';
import { Icon } from '@/ui/icons/Icon';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { useChatStyleConfig } from '../style/useChatStyleConfig';

function useCallRecordColor(): string {
  const { bubbleTheme, customBubbleStyle } = useChatStyleConfig();
  if (isUserWhiteTextTheme(bubbleTheme)) return '#ffffff';
  return customBubbleStyle?.selfTextColor || (bubbleTheme ? '#000000' : '#ffffff');
}

/** Shows how long a voice call lasted, or that it was cancelled. */
export function CallRecordMessage({ action }: { action: EndedCallMessageContent }) {
  const { t } = useTranslation();
  const color = useCallRecordColor();
  return (
    <View className="flex-row items-center gap-2">
      <ThemedText
        type="md"
        color={color}
        className="font-medium"
        style={{ lineHeight: scaleFontSizeInBrowsers(20) }}
      >
        {getCallRecordLabel(action, t)}
      </ThemedText>
      <Icon width={16} view={[24, 24]}>
        <Path
          d="M6.1 3.4L8.3 3a1.9 1.9 0 0 1 2.1 1.2l1 2.6a1.9 1.9 0 0 1-.5 2.1L9.4 10.2c1 2 2.4 3.4 4.4 4.4l1.3-1.5a1.9 1.9 0 0 1 2.1-.5l2.6 1a1.9 1.9 0 0 1 1.2 2.1l-.4 2.2a2.4 2.4 0 0 1-2.5 2C10.6 19.5 4.5 13.4 4.1 5.9a2.4 2.4 0 0 1 2-2.5z"
          fill={color}
        />
      </Icon>
    </View>
  );
}
