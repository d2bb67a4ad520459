/** @jsxImportSource react */
import { lazy, Suspense, type ComponentType } from 'react';
import { Text } from 'react-native';
import { FIRST_ROLE, PLAIN_LIST } from '../names';

const PAGES: Record<string, ComponentType | undefined> = {
  '?store': lazy(async () => ({ default: (await import('../BenchmarkPage')).BenchmarkPage })),
  [`?${PLAIN_LIST}`]: lazy(async () => ({ default: (await import('../PlainList')).PlainList })),
};

/** Renders a minimal page by default, or a page that uses the message database. */
export default function Page() {
  const Chosen = PAGES[window.location.search];
  if (!Chosen) return <Text>{FIRST_ROLE}</Text>;
  return (
    <Suspense>
      <Chosen />
    </Suspense>
  );
}
