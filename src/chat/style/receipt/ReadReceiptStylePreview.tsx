/*
 * Shows how the selected read receipt looks on both sides of a chat. The chat's own bubble colours
 * are combined with the theme, and both samples take their colours from the result. A new
 * `styleKey` also makes the card fade in again.
 */
import { useTranslation } from 'react-i18next';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../../message/style/bubbleColors';
import { useChatStyleConfig } from '../../message/style/useChatStyleConfig';
import { PreviewCard } from '../page/PreviewCard';
import { SampleMessage } from './SampleMessage';

interface ReadReceiptStylePreviewProps {
  styleKey: ReadReceiptStyleKey;
  cid?: string;
}

/** Two sample messages with the selected read receipt, in the colours of the chat. */
export function ReadReceiptStylePreview({ styleKey, cid }: ReadReceiptStylePreviewProps) {
  const { t } = useTranslation();
  const { customBubbleStyle } = useChatStyleConfig(cid);
  const colors = resolveBubbleStyleColors(useTheme().colors, customBubbleStyle);
  // Shared by both samples. The text colour is passed separately, because it differs between the
  // role's and the user's bubble.
  const sampleProps = { themeKey: styleKey, colors };
  return (
    <PreviewCard title={t('已读预览')} styleKey={styleKey}>
      <SampleMessage
        {...sampleProps}
        sender="role"
        text={t('这是对方发来的消息')}
        textColor={colors.otherTextColor}
      />
      <SampleMessage
        {...sampleProps}
        sender="user"
        text={t('我发送的消息')}
        textColor={colors.selfTextColor}
      />
    </PreviewCard>
  );
}
