import { Pressable } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { toTextSize } from '@/ui/theme/toTextSize';
import { KeyLabel } from './KeyLabel';
import { Preview } from './Preview';
import { getEntries, getValueLabel, getValueType, isObjectLikeType } from './values';
import { getValueStyle, MUTED } from './valueStyles';

const INDENT = 12;
export const COPY_DELAY_MS = 200;
const LINE_HEIGHT = toTextSize(18);

interface RenderNodeProps {
  value: unknown;
  /** Identifies the value within its log entry, such as "arg-0.items.2". */
  path: string;
  depth: number;
  expandedPaths: ReadonlySet<string>;
  onToggle: (path: string) => void;
  onLongPress: () => void;
  keyLabel?: string;
  /** The objects that contain this value, to detect circular references. */
  ancestors: readonly unknown[];
}

/** Shows a logged value. A press on a collection shows or hides its entries. */
export function RenderNode({ value, path, keyLabel, ...node }: RenderNodeProps) {
  const { depth, expandedPaths, onToggle, onLongPress, ancestors } = node;
  const type = getValueType(value);
  const line = { paddingLeft: depth * INDENT, lineHeight: LINE_HEIGHT };
  const label = keyLabel === undefined ? null : <KeyLabel name={keyLabel} />;
  const isCircle = ancestors.includes(value);

  if (!isObjectLikeType(type) || isCircle) {
    return (
      <ThemedText type="sm" isMono className={isCircle ? MUTED : getValueStyle(type)} style={line}>
        {label}
        {isCircle ? '[ Circular ]' : getValueLabel(value)}
      </ThemedText>
    );
  }
  const collection = value as object;
  const isExpanded = expandedPaths.has(path);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        aria-expanded={isExpanded}
        onPress={() => onToggle(path)}
        onLongPress={onLongPress}
        delayLongPress={COPY_DELAY_MS}
      >
        <ThemedText type="sm" isMono style={line}>
          {isExpanded ? '▼ ' : '▶ '}
          {label}
          <Preview value={collection} />
        </ThemedText>
      </Pressable>
      {isExpanded
        ? getEntries(collection).map(([key, child], index) => (
            <RenderNode
              key={index}
              {...node}
              value={child}
              path={`${path}.${key}`}
              depth={depth + 1}
              keyLabel={key}
              ancestors={[...ancestors, value]}
            />
          ))
        : null}
    </>
  );
}
