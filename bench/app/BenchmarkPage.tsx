/** @jsxImportSource react */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { getDatabase } from '@/store/db/connection';
import { measureStore } from './measureStore';
import { OPEN_LIST_LABEL } from './names';
import { countMessages, readNewestLongChatMessages, seed } from './seed';

const bench = {
  seed,
  measureStore,
  readLongChat: readNewestLongChatMessages,
  countMessages,
  // Use a dynamic import, so that the reference page does not load the code of the reply pipeline.
  measureReplyPipeline: async () => (await import('./measureReplyPipeline')).measureReplyPipeline(),
};

declare global {
  interface Window {
    bench: typeof bench;
  }
}

/**
 * Opens the message database and provides the benchmark functions as `window.bench`. A press on the
 * text opens a list of messages.
 */
export function BenchmarkPage() {
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    window.bench = bench;
    void getDatabase().then(() => setIsOpen(true));
  }, []);
  if (!isOpen) return null;
  return <Text onPress={() => router.push('/list')}>{OPEN_LIST_LABEL}</Text>;
}
