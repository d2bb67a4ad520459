import type { ReactNode } from 'react';
import { ScrollView, useWindowDimensions } from 'react-native';
import { SectionTitle } from './SectionTitle';

interface StyleListWithPreviewProps {
  preview: ReactNode;
  title: string;
  /** An element at the end of the title's row. */
  action?: ReactNode;
  children: ReactNode;
}

/** Window height in points. In shorter windows, the preview scrolls with the list. */
const MIN_HEIGHT_FOR_FIXED_PREVIEW = 640;

export function StyleListWithPreview({
  preview,
  title,
  action,
  children,
}: StyleListWithPreviewProps) {
  const isPreviewScrolling = useWindowDimensions().height < MIN_HEIGHT_FOR_FIXED_PREVIEW;
  const header = (
    <>
      {preview}
      <SectionTitle title={title}>{action}</SectionTitle>
    </>
  );
  return (
    <>
      {isPreviewScrolling ? null : header}
      <ScrollView className="flex-1" contentContainerClassName="grow pb-8">
        {isPreviewScrolling ? header : null}
        {children}
      </ScrollView>
    </>
  );
}
