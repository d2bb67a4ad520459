import { Text } from 'react-native';
import { KEY_CLASS, MUTED_CLASS } from './valueStyles';

/** The key of an entry in an object or another collection, shown before the value. */
export const KeyLabel = ({ name }: { name: string }) => (
  <>
    <Text className={KEY_CLASS}>{name}</Text>
    <Text className={MUTED_CLASS}>: </Text>
  </>
);
