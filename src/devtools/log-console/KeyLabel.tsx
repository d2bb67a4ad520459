import { Text } from 'react-native';
import { KEY, MUTED } from './valueStyles';

/** Names the value that follows it. */
export const KeyLabel = ({ name }: { name: string }) => (
  <>
    <Text className={KEY}>{name}</Text>
    <Text className={MUTED}>: </Text>
  </>
);
