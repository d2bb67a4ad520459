import { Text } from 'react-native';

export const SectionTitle = ({ text }: { text: string }) => (
  <Text role="heading" className="shrink px-1 text-[17px] font-semibold leading-6 text-text">
    {text}
  </Text>
);
