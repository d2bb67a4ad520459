/** @jsxImportSource react */
import { lazy, Suspense } from 'react';
import { Text } from 'react-native';
import { FIRST_ROLE } from '../names';

const Store = lazy(async () => ({ default: (await import('../Store')).Store }));

/** The least that a page can show, or the page that works with the message database. */
export default function Page() {
  if (window.location.search !== '?store') return <Text>{FIRST_ROLE}</Text>;
  return (
    <Suspense>
      <Store />
    </Suspense>
  );
}
