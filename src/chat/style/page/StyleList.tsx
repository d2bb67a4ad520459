import type { ReactNode } from 'react';
import { ScrollView, useWindowDimensions } from 'react-native';
import { SectionTitle } from './SectionTitle';

interface StyleListProps {
  preview: ReactNode;
  title: string;
  /** At the end of the title's line. */
  action?: ReactNode;
  children: ReactNode;
}

/** In lower windows the preview would leave no room for what is to be chosen. */
const ROOM_FOR_BOTH = 640;

/** What can be chosen, scrolling below a preview that stays in sight. */
export function StyleList({ preview, title, action, children }: StyleListProps) {
  const isLow = useWindowDimensions().height < ROOM_FOR_BOTH;
  const head = (
    <>
      {preview}
      <SectionTitle title={title}>{action}</SectionTitle>
    </>
  );
  return (
    <>
      {isLow ? null : head}
      <ScrollView className="flex-1" contentContainerClassName="grow pb-8">
        {isLow ? head : null}
        {children}
      </ScrollView>
    </>
  );
}
