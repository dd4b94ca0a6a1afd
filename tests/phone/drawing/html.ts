type Values = Record<string, unknown>;

const given = (values: Values) => Object.entries(values).filter(([, value]) => value != null);

export const plain = (words: unknown) =>
  String(words).replace(/[&<>"]/g, (letter) => `&#${letter.charCodeAt(0)};`);

export const tag = (name: string, inside: string, attributes: Values = {}) => {
  const own = given(attributes).map(([key, value]) => ` ${key}="${plain(value)}"`);
  return `<${name}${own.join('')}>${inside}</${name}>`;
};

/** A length as React Native knows it: a number of points, or a share. */
export const lengthOf = (length: unknown) => (typeof length === 'number' ? `${length}px` : String(length));

export const css = (styles: Values) =>
  given(styles)
    .map(([name, value]) => `${name}:${lengthOf(value)}`)
    .join(';');

/** A colour as React Native hands it over: one number, with the opacity in its highest byte. */
export function colorOf(value: unknown) {
  const argb = Number(value);
  return `rgb(${(argb >> 16) & 255} ${(argb >> 8) & 255} ${argb & 255} / ${(argb >>> 24) / 255})`;
}
