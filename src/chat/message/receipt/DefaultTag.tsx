import { format } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';

interface DefaultTagProps {
  createdAt: number;
  unread?: boolean;
  /** The message waits for the network. */
  waiting?: boolean;
  recalled?: boolean;
  sender: 'user' | 'role';
}

function getReadLabel({ recalled, waiting, unread }: DefaultTagProps): string {
  if (recalled) return '已撤回';
  if (waiting) return '等待网络';
  return unread ? '未读' : '已读';
}

const Chip = ({ children }: { children: string }) => (
  <View className="rounded bg-surface/50 px-1 py-0.5">
    <ThemedText type="xs" className="text-text/70">
      {children}
    </ThemedText>
  </View>
);

/** When a message was written, and whether it was read. */
export function DefaultTag(props: DefaultTagProps) {
  const { t } = useTranslation();
  const { createdAt, sender } = props;
  return (
    <View className={cn('gap-2', sender === 'user' ? 'items-end' : 'items-start')}>
      {createdAt ? <Chip>{format(createdAt, 'HH:mm')}</Chip> : null}
      <Chip>{t(getReadLabel(props))}</Chip>
    </View>
  );
}
