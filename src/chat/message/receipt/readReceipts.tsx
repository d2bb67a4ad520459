import type { ReactElement } from 'react';
import { View } from 'react-native';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ThemedText } from '@/ui/kit';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { DefaultTag, FilledTag, HollowTag, SidebarTag } from './tagsBesideBubble';
import { EmbeddedTag } from './EmbeddedTag';
import type { ReadReceiptProps } from './receiptTagProps';

/**
 * Non-breaking spaces at the end of a bubble's text. They reserve space for the time and the read
 * receipt in the bubble's corner.
 */
const SPACES_AS_WIDE_AS_READ_RECEIPT = '\u00A0'.repeat(14);

const RECEIPT_TAGS_BY_STYLE: Partial<Record<ReadReceiptStyleKey, typeof DefaultTag>> = {
  HOLLOW_CIRCLE: HollowTag,
  FILLED_CIRCLE: FilledTag,
  SIDEBAR_LABEL: SidebarTag,
};

/**
 * Returns the read receipt in the chat's style. Show `embeddedTag` inside the bubble, and
 * `outerTag` beside the bubble.
 */
export function useReadReceiptTags({ themeKey, hideBasicInfo, ...tag }: ReadReceiptProps): {
  outerTag?: ReactElement;
  embeddedTag?: ReactElement;
} {
  const { readReceiptStyleKey } = useChatStyleConfig();
  const key = themeKey ?? readReceiptStyleKey;
  if (hideBasicInfo) return {};
  if (key !== 'INLINE_CHECK') {
    const Tag = RECEIPT_TAGS_BY_STYLE[key] ?? DefaultTag;
    return { outerTag: <Tag {...tag} /> };
  }
  if (!tag.waiting) return { embeddedTag: <EmbeddedTag {...tag} /> };
  // The text "waiting for the network" is too long for the bubble. So show only the time in the
  // bubble, and this text beside the bubble.
  return {
    embeddedTag: <EmbeddedTag {...tag} hideReadStatus />,
    outerTag: <DefaultTag {...tag} createdAt={undefined} />,
  };
}

export const ReadReceiptTag = (props: ReadReceiptProps) =>
  useReadReceiptTags(props).outerTag ?? null;

export function EmbeddedReadReceiptTag({
  containerClassName,
  ...props
}: ReadReceiptProps & { containerClassName?: string }) {
  const { embeddedTag } = useReadReceiptTags(props);
  if (!embeddedTag || !containerClassName) return embeddedTag ?? null;
  return <View className={containerClassName}>{embeddedTag}</View>;
}

/**
 * Invisible space at the end of a text, so that the read receipt in the corner of the bubble does
 * not cover the text.
 */
export function EmbeddedReadReceiptSpacer({ themeKey }: Pick<ReadReceiptProps, 'themeKey'>) {
  const { readReceiptStyleKey } = useChatStyleConfig();
  return (themeKey ?? readReceiptStyleKey) === 'INLINE_CHECK' ? (
    <ThemedText type="xs">{SPACES_AS_WIDE_AS_READ_RECEIPT}</ThemedText>
  ) : null;
}
