import { Fragment, type ReactNode } from 'react';
import { Text } from 'react-native';
import { getEntries, getValueLabel, getValueType, isObjectLikeType } from './values';
import { getValueStyle, KEY, MUTED } from './valueStyles';

const SHOWN = 3;

/** A value inside of a preview, which goes no deeper. */
export function renderPreviewValue(value: unknown): ReactNode {
  const type = getValueType(value);
  const label = isObjectLikeType(type) ? '...' : getValueLabel(value);
  return <Text className={getValueStyle(type)}>{label}</Text>;
}

/** A collection in one line, with its first few children. */
export function renderPreviewContent(value: object): ReactNode {
  const type = getValueType(value);
  const isList = type === 'array' || type === 'set';
  const entries = getEntries(value, SHOWN + 1);
  return (
    <Text className={getValueStyle(type)}>
      {`${getValueLabel(value)} ${isList ? '[' : '{'} `}
      {entries.slice(0, SHOWN).map(([key, child], index) => (
        <Fragment key={index}>
          {index > 0 ? <Text className={MUTED}>, </Text> : null}
          {isList ? null : (
            <>
              <Text className={KEY}>{key}</Text>
              <Text className={MUTED}>: </Text>
            </>
          )}
          {renderPreviewValue(child)}
        </Fragment>
      ))}
      {entries.length > SHOWN ? ', ...' : ''}
      {isList ? ' ]' : ' }'}
    </Text>
  );
}
