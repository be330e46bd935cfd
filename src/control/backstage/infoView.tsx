/** The view "info": what is known about the open document. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentType } from '../../protocol/session';
import { fileNameIn } from './recentDocuments';
import { primaryButton, publishBuilders, sectionHeader } from './shared';
import type { BackstageShell } from './shell';

/**
 * Shows the properties of the open document as a list of labels and values, with a button that
 * leads to the full dialog. propertiesOf gathers them from the map, and infoPropertiesColumn draws
 * whatever list it is given. An empty value is the sign between the two that a property doesn't
 * apply.
 */
interface Property {
	label: string;
	value: string;
}

export function infoView({ map, controller }: BackstageShell): HTMLElement {
	return (
		<div class="backstage-info">
			{sectionHeader(_('Info'))}
			{infoPropertiesColumn(propertiesOf(map), () => {
				// The backstage has to go first, as the command is for the document beneath it.
				controller.hide();
				app.dispatcher.dispatch('.vyx:SetDocumentProperties');
			})}
		</div>
	);
}

function propertiesOf(map: DocumentView): Property[] {
	const type = map.getDocType()!;
	const states = map.stateChangeHandler;
	// A state without a value becomes an empty text, so its property is left out and doesn't read
	// "undefined".
	const stateOf = (name: string) => String(states.statusOf(name).value ?? '');
	const { doc } = map.options;
	return [
		{ label: _('Name'), value: map.wopi.BaseFileName || fileNameIn(doc) },
		{ label: _('Type'), value: typeNames[type] },
		{ label: _('Location'), value: doc },
		{ label: _('Length'), value: type === 'text' ? stateOf('StateWordCount') : '' },
	];
}

/**
 * The Record type makes the compiler ask for a name here when DocumentType gets a new member.
 */
const typeNames: Record<DocumentType, string> = {
	text: _('Document'),
	spreadsheet: _('Spreadsheet'),
	presentation: _('Presentation'),
	drawing: _('Drawing'),
};

export function infoPropertiesColumn(
	properties: readonly Property[],
	onOpenProperties: () => void,
): HTMLElement {
	// Empty values are dropped here, not by the caller: a spreadsheet has no Length, so it gets no
	// such line.
	return (
		<div class="backstage-info-properties">
			<h3 class="backstage-section-header">{_('Properties')}</h3>
			<dl class="backstage-properties-list">
				{properties
					.filter(({ value }) => value !== '')
					.map(({ label, value }) => (
						<div class="backstage-property-item">
							<dt class="property-label">{label}</dt>
							<dd class="property-value">{value}</dd>
						</div>
					))}
			</dl>
			{primaryButton(_('More Property Info'), onOpenProperties)}
		</div>
	);
}

publishBuilders({ infoPropertiesColumn });
