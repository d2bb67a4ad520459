import type { ReactNode } from 'react';
import { ScrollView, useWindowDimensions } from 'react-native';
import { SectionTitle } from './SectionTitle';

interface StyleListProps {
  preview: ReactNode;
  title: string;
  /** An optional element at the end of the title's line. */
  action?: ReactNode;
  children: ReactNode;
}

/**
 * Min window height in points for a fixed preview. In lower windows, the preview scrolls with the
 * list.
 */
const ROOM_FOR_BOTH = 640;

/** A scrollable list of styles below a preview. */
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
