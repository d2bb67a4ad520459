import { View } from 'react-native';
import { cn } from '@/core/app';
import { Navbar, ThemedText } from '@/ui/kit';
import { ChatHeaderTitle } from './ChatHeaderTitle';

interface ChatLegacyHeaderProps {
  title: string;
  isTyping: boolean;
  /** The role's status line. */
  subtitle?: string;
  busy?: boolean;
}

const PresenceDot = ({ busy }: { busy: boolean }) => (
  <View className={cn('h-2 w-2 rounded-full', busy ? 'bg-cancel' : 'bg-success')} />
);

export function ChatLegacyHeader({
  title,
  isTyping,
  subtitle,
  busy = false,
}: ChatLegacyHeaderProps) {
  const name = <ChatHeaderTitle title={title} isTyping={isTyping} />;
  return (
    <Navbar
      className="px-3"
      title={
        subtitle ? (
          <View className="max-w-full items-center">
            {name}
            <View className="max-w-full flex-row items-center gap-1">
              <PresenceDot busy={busy} />
              <ThemedText type="sm" numberOfLines={1} className="shrink text-text/60">
                {subtitle}
              </ThemedText>
            </View>
          </View>
        ) : (
          <View className="max-w-full flex-row items-center gap-2">
            {name}
            <PresenceDot busy={busy} />
          </View>
        )
      }
    />
  );
}
