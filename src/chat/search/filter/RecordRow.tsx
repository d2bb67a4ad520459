import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useToday } from '@/core/i18n/useToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Avatar, formatListTimestamp, ThemedText } from '@/ui/kit';
import { textSize } from '@/ui/theme/textSize';
import type { Person } from '../data/usePeople';
import { ResultPress } from '../rows/ResultPress';

export interface RecordRowProps {
  selected: boolean;
  onPress: () => void;
}

interface FrameProps extends RecordRowProps {
  giver: Person;
  title: ReactNode;
  time: number;
  /** Stands below the title, from its left edge on. */
  children: ReactNode;
}

/** A transfer or a gift: who gave when, and below it what. */
export function RecordRow({ giver, title, time, selected, onPress, children }: FrameProps) {
  const { t } = useTranslation();
  return (
    <ResultPress selected={selected} onPress={onPress} className="min-h-[112px] pb-[15px] pt-3.5">
      <View className="min-h-6 flex-row items-center gap-2">
        <Avatar uri={giver.avatar} size={24} name={giver.name} />
        <ThemedText
          type="comment"
          numberOfLines={1}
          className="min-w-0 flex-1 font-medium"
          style={{ lineHeight: textSize(18) }}
        >
          {title}
        </ThemedText>
        <ThemedText type="xs" className="text-text/70" style={{ fontSize: textSize(11) }}>
          {formatListTimestamp(time, t, useToday())}
        </ThemedText>
      </View>
      <View className="ml-8 mt-2 flex-row items-center gap-3">{children}</View>
    </ResultPress>
  );
}

/** What was written with it. */
export const RecordNote = ({ text }: { text: string }) =>
  text ? (
    <ThemedText
      type="comment"
      numberOfLines={1}
      className="mt-0.5 text-text/70"
      style={{ lineHeight: textSize(18) }}
    >
      {text}
    </ThemedText>
  ) : null;
