import { Pressable } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { KeyLabel } from './KeyLabel';
import { ObjectPreview } from './ObjectPreview';
import { getEntries, getValueLabel, getValueType, isObjectLikeType } from './loggedValues';
import { getValueStyle, MUTED_CLASS } from './valueStyles';

const INDENT = 12;
export const LONG_PRESS_MS = 200;
const LINE_HEIGHT = scaleFontSizeInBrowsers(18);

interface RenderNodeProps {
  value: unknown;
  /** Identifies the value within its log entry, for example "arg-0.items.2". */
  path: string;
  /** The number of objects that contain this value. */
  depth?: number;
  expandedPaths: ReadonlySet<string>;
  onToggle: (path: string) => void;
  onLongPress: () => void;
  keyLabel?: string;
  /** The objects that contain this value. Used to detect circular references. */
  ancestors?: readonly unknown[];
}

/** Shows a logged value. If it is a collection, a press shows or hides its entries. */
export function RenderNode({ value, path, keyLabel, ...node }: RenderNodeProps) {
  const { depth = 0, expandedPaths, onToggle, onLongPress, ancestors = [] } = node;
  const type = getValueType(value);
  const line = { paddingLeft: depth * INDENT, lineHeight: LINE_HEIGHT };
  const label = keyLabel === undefined ? null : <KeyLabel name={keyLabel} />;
  const isCircular = ancestors.includes(value);

  if (!isObjectLikeType(type) || isCircular) {
    return (
      <ThemedText
        type="sm"
        isMono
        className={isCircular ? MUTED_CLASS : getValueStyle(type)}
        style={line}
      >
        {label}
        {isCircular ? '[ Circular ]' : getValueLabel(value)}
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
        delayLongPress={LONG_PRESS_MS}
      >
        <ThemedText type="sm" isMono style={line}>
          {isExpanded ? '▼ ' : '▶ '}
          {label}
          <ObjectPreview value={collection} />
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
