import type { CSSProperties } from 'react';
import { type IconProps, isTurned, Pictogram } from './Pictogram';

/** Each icon as the browser has drawn it once: lists have hundreds, and a copy costs next to nothing. */
const drawn = new Map<string, { __html: string }>();

const placeOf = (size: number, turned: boolean): CSSProperties => ({
  display: 'flex',
  flexShrink: 0,
  width: size,
  height: size,
  transform: turned ? 'scaleX(-1)' : undefined,
});

/** A pictogram. It says nothing to screen readers: the control around it has the name. */
export function Icon({ name, size = 22, color = '#000', width = 1.8 }: IconProps) {
  const key = `${name} ${size} ${color} ${width}`;
  const style = placeOf(size, isTurned(name));
  const copy = drawn.get(key);
  if (copy) return <div key="copy" aria-hidden style={style} dangerouslySetInnerHTML={copy} />;
  return (
    <div
      key={key}
      aria-hidden
      style={style}
      ref={(element) => {
        if (element) drawn.set(key, { __html: element.innerHTML });
      }}
    >
      <Pictogram name={name} size={size} color={color} width={width} />
    </div>
  );
}
