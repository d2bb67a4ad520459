import type { ReactElement } from 'react';
import { View } from 'react-native';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ThemedText } from '@/ui/kit';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { DefaultTag, FilledTag, HollowTag, SidebarTag } from './besideTags';
import { EmbeddedTag } from './EmbeddedTag';
import type { ReceiptProps } from './tagProps';

/** Reserves the width of the time and read receipt. Non-breaking spaces keep them on one line. */
const RECEIPT_SPACE = '\u00A0'.repeat(14);

const OUTER_TAGS: Partial<Record<ReadReceiptStyleKey, typeof DefaultTag>> = {
  HOLLOW_CIRCLE: HollowTag,
  FILLED_CIRCLE: FilledTag,
  SIDEBAR_LABEL: SidebarTag,
};

/**
 * Returns the receipt in the chat's style, either for the inside of the bubble or for beside it.
 */
export function useReadReceiptTags({ themeKey, hideBasicInfo, ...tag }: ReceiptProps): {
  outerTag?: ReactElement;
  embeddedTag?: ReactElement;
} {
  const { readReceiptStyleKey } = useChatStyleConfig();
  const key = themeKey ?? readReceiptStyleKey;
  if (hideBasicInfo) return {};
  if (key !== 'INLINE_CHECK') {
    const Tag = OUTER_TAGS[key] ?? DefaultTag;
    return { outerTag: <Tag {...tag} /> };
  }
  if (!tag.waiting) return { embeddedTag: <EmbeddedTag {...tag} /> };
  // The label of a pending message does not fit into the bubble, so only the time is inside.
  return {
    embeddedTag: <EmbeddedTag {...tag} hideReadStatus />,
    outerTag: <DefaultTag {...tag} createdAt={undefined} />,
  };
}

export const ReadReceiptTag = (props: ReceiptProps) => useReadReceiptTags(props).outerTag ?? null;

export function EmbeddedReadReceiptTag({
  containerClassName,
  ...props
}: ReceiptProps & { containerClassName?: string }) {
  const { embeddedTag } = useReadReceiptTags(props);
  if (!embeddedTag || !containerClassName) return embeddedTag ?? null;
  return <View className={containerClassName}>{embeddedTag}</View>;
}

/** Reserves space at the end of a text, if the chat's style shows the receipt inside the bubble. */
export function EmbeddedReadReceiptSpacer({ themeKey }: Pick<ReceiptProps, 'themeKey'>) {
  const { readReceiptStyleKey } = useChatStyleConfig();
  return (themeKey ?? readReceiptStyleKey) === 'INLINE_CHECK' ? (
    <ThemedText type="xs">{RECEIPT_SPACE}</ThemedText>
  ) : null;
}
