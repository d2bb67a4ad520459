import { Text } from 'react-native';
import { KEY, MUTED } from './valueStyles';

/** The key of an object's field or of an entry, before its value. */
export const KeyLabel = ({ name }: { name: string }) => (
  <>
    <Text className={KEY}>{name}</Text>
    <Text className={MUTED}>: </Text>
  </>
);
