import { Text } from 'react-native';
import { KEY_CLASS, MUTED_CLASS } from './valueStyles';

/** The key of an object's field or of an entry, before its value. */
export const KeyLabel = ({ name }: { name: string }) => (
  <>
    <Text className={KEY_CLASS}>{name}</Text>
    <Text className={MUTED_CLASS}>: </Text>
  </>
);
