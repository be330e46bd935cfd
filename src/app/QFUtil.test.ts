import { expect, test } from 'vitest';
import { setPageGlobals } from '../initialization/pageGlobals';
import { QFUtil } from './QFUtil';

test('served files lie below the version path, or beside the page when there is no server', () => {
	setPageGlobals();
	Object.assign(window, { host: 'wss://docs.example', serviceRoot: '/office', versionPath: 'v1' });
	expect(QFUtil.getURL('cursors')).toBe('https://docs.example/office/browser/v1/cursors');
	expect(QFUtil.getURL('/welcome/welcome.html')).toBe(
		'https://docs.example/office/browser/v1/welcome/welcome.html',
	);
	expect(QFUtil.getURL('')).toBe('');
	Object.assign(window, { host: '', serviceRoot: '' });
	expect(QFUtil.getURL('/welcome/welcome.html')).toBe('welcome/welcome.html');
});

test('colours keep their leading zeros', () => {
	expect(QFUtil.rgbToHex(0x007f76)).toBe('#007f76');
});
