/** The colours that the user can choose from, `app.colorPalettes`, and what they are called. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { PaletteReport } from '../../../protocol/notices';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** Keeps the palettes of the server apart from the others. */
const INSTALLED = 'palette-';

export const colorPalettes = {
	/** Each report brings what has changed; what it doesn't name stays. */
	_updateColorPalettes(this: CanvasTileLayer, report: PaletteReport): void {
		const { Palettes: installed, ThemeColors, DocumentColors, ColorNames: names, ...unknown } = report;
		const old = app.colorPalettes;
		const palettes: typeof old = new Map();
		const add = (key: string, name: string, colors: unknown) => {
			if (Array.isArray(colors) && colors.length) palettes.set(key, { name, colors });
		};

		const standard = installed?.find(({ id }) => id === 'standard');
		add('StandardColors', _('Standard'), standard?.colors ?? old.get('StandardColors')?.colors);
		if (installed) {
			for (const { id, name, colors } of installed) {
				if (id !== 'standard') add(INSTALLED + id, name, colors);
			}
		} else {
			for (const [key, palette] of old) if (key.startsWith(INSTALLED)) palettes.set(key, palette);
		}
		const kept = (key: string) => old.get(key)?.colors;
		add('ThemeColors', _('Theme colors'), 'ThemeColors' in report ? ThemeColors : kept('ThemeColors'));
		add(
			'DocumentColors',
			_('Document colors'),
			'DocumentColors' in report ? DocumentColors : kept('DocumentColors'),
		);
		for (const key of Object.keys(unknown)) app.console.warn(`Unknown palette: "${key}"`);
		app.colorPalettes = palettes;
		if (Array.isArray(names)) {
			app.colorNames = names.filter((color) => typeof color?.hexCode === 'string');
		}
	},
};
