import { Path } from 'react-native-svg';
import { FIGMA_COLOR_TOKENS, useTheme } from '../../theme';
import { Icon } from '../Icon';

const createIcon = (lines: string, strokeWidth: number) =>
  function GlassIcon({ size = 40 }: { size?: number }) {
    const { colorScheme } = useTheme();
    return (
      <Icon width={size} view={[40, 40]}>
        <Path
          d={lines}
          stroke={FIGMA_COLOR_TOKENS[colorScheme].linePrimary}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Icon>
    );
  };

/** A chevron that points to the left, for round glass buttons that go back. */
export const BackGlass = createIcon('M24 12.5L16.1 18.9Q14.9 20 16.1 21.1L24 27.5', 2.6);

/** An arrow that points to the right, for round glass buttons that share something. */
export const ShareGlass = createIcon(
  'M21.8 12.6l6 5.8a1.2 1.2 0 0 1 0 1.7l-6 5.8v-3.7c-4.4-.2-7.4 1.4-9.6 4.9.4-6.2 3.7-10.3 9.6-10.9z',
  2,
);
