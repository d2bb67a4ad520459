/** @jsxImportSource react */
import { lazy, Suspense, type ComponentType } from 'react';
import { Text } from 'react-native';
import { LONG_CHAT_ROLE_NAME, PLAIN_LIST_ROUTE } from '../names';

const PAGES: Record<string, ComponentType | undefined> = {
  '?store': lazy(async () => ({ default: (await import('../BenchmarkPage')).BenchmarkPage })),
  [`?${PLAIN_LIST_ROUTE}`]: lazy(async () => ({
    default: (await import('../PlainMixedChat')).PlainMixedChat,
  })),
};

/** Renders a minimal page, or the page that the query of the URL selects. */
export default function Page() {
  const Chosen = PAGES[window.location.search];
  if (!Chosen) return <Text>{LONG_CHAT_ROLE_NAME}</Text>;
  return (
    <Suspense>
      <Chosen />
    </Suspense>
  );
}
