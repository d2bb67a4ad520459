import { isRoleRecallPeeked } from '@/ai';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { ChatSystemHint, ChatSystemHintText } from '../frames/ChatSystemHint';
import { useMessageContext } from '../MessageContext';

const TEXT_STYLE = { lineHeight: scaleFontSizeInBrowsers(18) };

/** A notice that the role has recalled a message. A link in the notice opens the message. */
export function MessageRecalledByRoleNotice({ name }: { name: string }) {
  const { t } = useTranslation();
  const { message, contact, onOpenRoleRecalledMessage: open } = useMessageContext();
  if (!open) {
    return (
      <ChatSystemHint>
        <ChatSystemHintText type="sm" style={TEXT_STYLE}>
          {t('“{{name}}”撤回了一条消息', { name })}
        </ChatSystemHintText>
      </ChatSystemHint>
    );
  }
  const isPeeked = isRoleRecallPeeked(contact?.id ?? '', message);
  return (
    <ChatSystemHint>
      <ChatSystemHintText type="sm" style={TEXT_STYLE}>
        {t('“{{name}}”撤回了一条消息，', { name })}
        <ThemedText
          type="sm"
          accessibilityRole="button"
          className="font-semibold text-primary active:opacity-80"
          style={TEXT_STYLE}
          onPress={() => open(message)}
        >
          {t(isPeeked ? '已偷偷查看' : '偷偷查看')}
        </ThemedText>
      </ChatSystemHintText>
    </ChatSystemHint>
  );
}
