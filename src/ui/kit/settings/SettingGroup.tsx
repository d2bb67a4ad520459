import { Children, Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '../ThemedText';

interface SettingGroupProps {
  title?: string;
  /** An explanation in small text, shown below the card. */
  note?: string;
  /** Set this if the rows are radio buttons. The title is then the group's label. */
  role?: 'radiogroup';
  className?: string;
  children: ReactNode;
}

/** A card of rows with thin lines between them. */
export const SettingGroup = ({ title, note, role, className, children }: SettingGroupProps) => (
  <View className={cn('w-full', className)}>
    {title ? (
      <ThemedText type="comment" role="heading" className="mb-2 px-4 text-text/70">
        {title}
      </ThemedText>
    ) : null}
    <View
      role={role}
      aria-label={role && title}
      className="overflow-hidden rounded-[20px] bg-surface"
    >
      {Children.toArray(children).map((row, index) => (
        <Fragment key={index}>
          {index > 0 ? <View className="mx-4 h-px bg-text/10" /> : null}
          {row}
        </Fragment>
      ))}
    </View>
    {note ? (
      <ThemedText type="comment" className="mt-2 px-4 text-text/70">
        {note}
      </ThemedText>
    ) : null}
  </View>
);
