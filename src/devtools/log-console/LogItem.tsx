import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { formatLogArgs, type LogEntry } from '@/core/diagnostics';
import { copyText } from '@/platform/clipboard';
import { DANGER_TEXT_CLASS } from '@/ui/kit';
import { LONG_PRESS_MS, RenderNode } from './RenderNode';

const LEVEL_COLORS = {
  log: 'text-text/70',
  warning: 'text-[#9A5B00] dark:text-gold',
  error: DANGER_TEXT_CLASS,
};

/** A log entry. A long press copies its text. */
export function LogItem({ level, timestamp, args }: Omit<LogEntry, 'id'>) {
  const [expandedPaths, setExpandedPaths] = useState<ReadonlySet<string>>(new Set());
  const toggle = (path: string) =>
    setExpandedPaths((paths) =>
      paths.has(path)
        ? new Set([...paths].filter((other) => other !== path))
        : new Set([...paths, path]),
    );
  // Ignore errors, because the console does not show whether copying has succeeded.
  const copy = () => void copyText(formatLogArgs(args)).catch(() => undefined);

  return (
    <View className="gap-1 border-b border-text/10 px-4 py-2">
      <Text className={cn('text-[11px] leading-4', LEVEL_COLORS[level])}>
        {`${new Date(timestamp).toLocaleTimeString()} ${level.toUpperCase()}`}
      </Text>
      <Pressable className="gap-0.5" onLongPress={copy} delayLongPress={LONG_PRESS_MS}>
        {args.map((arg, index) => (
          <RenderNode
            key={index}
            value={arg}
            path={`arg-${index}`}
            expandedPaths={expandedPaths}
            onToggle={toggle}
            // Expandable values have their own `Pressable`, so a long press on them does not reach
            // the outer `Pressable`.
            onLongPress={copy}
          />
        ))}
      </Pressable>
    </View>
  );
}
