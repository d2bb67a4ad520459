import { Text } from 'react-native';
import { MUTED_CLASS, PROPERTY_NAME_CLASS } from './valueStyles';

export const KeyLabel = ({ name }: { name: string }) => (
  <>
    <Text className={PROPERTY_NAME_CLASS}>{name}</Text>
    <Text className={MUTED_CLASS}>: </Text>
  </>
);
