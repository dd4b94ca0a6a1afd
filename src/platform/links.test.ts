import { expect, test } from 'vitest';
import { toOpenableUrl } from './links';

test.each([
  ['https://masjid.example/times', 'https://masjid.example/times'],
  [' masjid.example ', 'https://masjid.example'],
  ['masjid.example:8080/times', 'https://masjid.example:8080/times'],
  ['HTTP://masjid.example', 'HTTP://masjid.example'],
  ['tel:+44 20 7000', 'tel:+44 20 7000'],
  ['mailto:imam@masjid.example', 'mailto:imam@masjid.example'],
  ['javascript:alert(1)', null],
  ['JavaScript:alert(1)', null],
  ['java\nscript:alert(1)', null],
  ['intent://scan/#Intent;end', null],
  ['file:///etc/passwd', null],
  ['data:text/html,hi', null],
  ['', null],
  ['not an address', null],
])('%j opens as %j', (address, opened) => {
  expect(toOpenableUrl(address)).toBe(opened);
});
