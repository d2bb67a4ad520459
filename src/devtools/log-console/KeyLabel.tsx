import { Text } from 'react-native';
import { KEY_CLASS, MUTED_CLASS } from './valueStyles';

export const KeyLabel = ({ name }: { name: string }) => (
  <>
    <Text className={KEY_CLASS}>{name}</Text>
    <Text className={MUTED_CLASS}>: </Text>
  </>
);
