/** Services elsewhere for which people have a key: a library of sources, and one that signs. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { areaField, note, placeholderFor, secretField } from '../fields';
import type { SettingsSection } from '../sections';

const KEYS_PAGE = 'https://www.zotero.org/settings/keys/new';

export const zoteroSection: SettingsSection = {
	id: 'zotero-settings',
	title: _('Zotero Settings'),
	make: ({ view }) => (
		<div>
			<p class="note">
				{_('To use Zotero specify your API key here. You can create your API key in your ')}
				<a href={KEYS_PAGE} target="_blank" rel="noopener">
					{_('Zotero account API settings')}
				</a>
				.
			</p>
			{secretField('zoteroAPIKey', _('API key'), view.zoteroAPIKeyStored, (key) => {
				view.zoteroAPIKey = key;
			})}
		</div>
	),
};

export const signingSection: SettingsSection = {
	id: 'signing-settings',
	title: _('Document Signing'),
	make: ({ view }) => (
		<div>
			{note(_('To use document signing, specify your signing certificate, key and CA chain here.'))}
			{areaField('signatureCert', _('Signature Certificate'), view.signatureCert, (text) => {
				view.signatureCert = text;
			})}
			{areaField(
				'signatureKey',
				_('Signature Key'),
				'',
				(text) => {
					view.signatureKey = text;
				},
				placeholderFor(view.signatureKeyStored),
			)}
			{areaField('signatureCa', _('Signature CA'), view.signatureCa, (text) => {
				view.signatureCa = text;
			})}
		</div>
	),
};
