/** How large text documents are when they open. */

import { _ } from '../../../core/translate';
import { Fragment, h } from '../../../dom/markup';
import type { SettingsSection } from '../sections';

/** Each level is a fifth larger than the one before; the tenth is the document's own size. */
const LEVELS = 18;
/**
 * Levels count from 0, so the tenth is 9.
 */
const OWN_SIZE = 9;
/**
 * Level 9 gives 100, 10 gives 120, 11 gives 144 and 8 gives 83. The ends are 19 at level 0 and 430
 * at level 17.
 */
const percentOf = (level: number) => Math.round(100 * 1.2 ** (level - OWN_SIZE));

export const zoomSection: SettingsSection = {
	id: 'zoom-behaviour',
	title: _('Zoom Behaviour'),
	make({ browserSettings }) {
		// On unless 'false' is stored, so it is also on when nothing was ever chosen.
		const smartZoom = (
			<input
				type="checkbox"
				id="smart-zoom"
				aria-describedby="smart-zoom-help"
				checked={browserSettings.smartZoom !== 'false'}
				onChange={() => {
					browserSettings.smartZoom = String(smartZoom.checked);
				}}
			/>
		) as HTMLInputElement;
		const defaultZoom = (
			<select
				id="default-zoom"
				onChange={() => {
					// Keeps the level, not the percentage: choosing 120 % stores '10'.
					browserSettings.defaultZoom = defaultZoom.value;
				}}
			>
				{Array.from({ length: LEVELS }, (_level, level) => (
					<option value={String(level)}>{`${percentOf(level)} %`}</option>
				))}
			</select>
		) as HTMLSelectElement;
		// Set once the options exist, as a select can't take a value it has no option for. The
		// lowest level is the string '0', which counts as true, so `||` doesn't replace it.
		defaultZoom.value = browserSettings.defaultZoom || String(OWN_SIZE);
		return (
			<>
				<div class="setting">
					{smartZoom}
					<label for="smart-zoom">{_('Smart Zoom')}</label>
				</div>
				<p id="smart-zoom-help">
					{_(
						'When on, Pennar fits the document to the viewport width on open. When off, the document opens at the Default Zoom level set below.',
					)}
				</p>
				<div class="setting">
					<label for="default-zoom">{_('Default Zoom')}</label>
					{defaultZoom}
				</div>
			</>
		) as unknown as DocumentFragment;
	},
};
