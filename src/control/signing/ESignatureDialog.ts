/** Where people say in which country, and by which provider, they sign. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import type { OpenedWindow } from '../jsdialog/events';

export interface Country {
	code: string;
	name: string;
}

export interface Provider {
	action_type: string;
	name: string;
	/** Where it works. */
	countryCodes: string[];
}

/**
 * The ids tie the parts together: the JSON carries them, callback compares against them, and
 * selectedIn adds "-input" to find the select element.
 */
const COUNTRIES = 'countrylb';
const PROVIDERS = 'providerlb';

/**
 * The defaults must be set before open, which reads them to choose the rows that show. Afterwards
 * defaultCountryCode follows the user's choice and filteredProviders is rebuilt from it. Choices
 * are exchanged as positions, so both arrays must keep the order in which they were shown.
 */
export class ESignatureDialog {
	readonly id = 'ESignatureDialog';
	defaultCountryCode = '';
	defaultProviderId = '';
	readonly availableCountries: Country[];
	readonly availableProviders: Provider[];
	/** Those of the selected country. */
	filteredProviders: Provider[] = [];

	constructor(
		private readonly map: DocumentView,
		countries: Country[],
		providers: Provider[],
	) {
		// Sorts in place, so the caller's array is reordered as well.
		this.availableCountries = countries.sort(byName);
		this.availableProviders = providers.sort(byName);
	}

	setDefaultCountryCode(code: string): void {
		this.defaultCountryCode = code;
	}

	setDefaultProviderId(id: string): void {
		this.defaultProviderId = id;
	}

	open(): void {
		this.map.fire('jsdialog', { data: this.getJSON(), callback: this.callback });
	}

	close(): void {
		this.map.fire('jsdialog', { data: { id: this.id, jsontype: 'dialog', action: 'close' } });
	}

	getJSON(): OpenedWindow {
		const { id } = this;
		const title = _('Insert Electronic Signature');
		const label = (id: string, text: string, labelFor: string) => ({ id, type: 'fixedtext', text, labelFor });
		// Countries come first: this settles defaultCountryCode, by which the providers are
		// filtered, and describeOk in turn needs the filtered list.
		const countries = this.describeCountries();
		const providers = this.describeProviders();
		return {
			id,
			dialogid: id,
			type: 'dialog',
			text: title,
			title,
			jsontype: 'dialog',
			hasClose: true,
			init_focus_id: COUNTRIES,
			responses: [{ id: 'ok', response: 1 }],
			children: [
				{
					id: `${id}-mainbox`,
					type: 'container',
					vertical: true,
					children: [
						label('countryft', _('Country:'), COUNTRIES),
						countries,
						label('providerft', _('Provider:'), PROVIDERS),
						providers,
						{ id: `${id}-buttonbox`, type: 'buttonbox', layoutstyle: 'end', children: [this.describeOk()] },
					],
				},
			],
		};
	}

	private describeCountries(): WidgetJSON {
		const { availableCountries: countries } = this;
		// A code that isn't offered gives -1, which becomes row 0. With France and Germany listed
		// and "XX" as default, France shows and the default turns into "FR".
		const selected = Math.max(
			countries.findIndex(({ code }) => code === this.defaultCountryCode),
			0,
		);
		// The providers below are those of the country that shows.
		this.defaultCountryCode = countries[selected]?.code ?? '';
		return describeList(COUNTRIES, countries, selected, 'countryft');
	}

	private describeProviders(): WidgetJSON {
		this.filteredProviders = this.availableProviders.filter(({ countryCodes }) =>
			countryCodes.includes(this.defaultCountryCode),
		);
		// A provider that doesn't work in this country gives way to the first row, but
		// defaultProviderId stays, so that changing to a country that has it selects it again.
		const selected = this.filteredProviders.findIndex(
			({ action_type }) => action_type === this.defaultProviderId,
		);
		return describeList(PROVIDERS, this.filteredProviders, Math.max(selected, 0), 'providerft');
	}

	/** A country may have none of the providers that are offered. */
	private describeOk(): WidgetJSON {
		const enabled = this.filteredProviders.length > 0;
		return { id: 'ok', type: 'pushbutton', text: _('OK'), has_default: true, enabled };
	}

	/**
	 * An arrow function, because it is handed over on its own and must keep its "this". A change
	 * of provider needs no branch here: confirm reads it from the page.
	 */
	readonly callback: JSDialogCallback = (_objectType, eventType, object, data) => {
		if (object.id === COUNTRIES && eventType === 'selected')
			this.selectCountry(Number.parseInt(String(data), 10));
		else if (eventType === 'response' || object.id === 'ok') this.confirm();
		return true;
	};

	private selectCountry(position: number): void {
		this.defaultCountryCode = this.availableCountries[position]?.code ?? '';
		// The order matters: describeProviders refills filteredProviders, from which describeOk
		// then decides whether the button is enabled.
		for (const control of [this.describeProviders(), this.describeOk()]) {
			const data = { id: this.id, jsontype: 'dialog', action: 'update', control } as const;
			this.map.fire('jsdialogupdate', { data, callback: this.callback });
		}
	}

	private confirm(): void {
		// Both rows are read before close, while the select elements are still on the page. If
		// either is missing, the dialog stays open.
		const provider = this.filteredProviders[this.selectedIn(PROVIDERS)];
		const country = this.availableCountries[this.selectedIn(COUNTRIES)];
		if (!provider || !country) return;
		this.close();
		this.map.eSignature?.handleSelectedProvider(country.code, provider.action_type);
	}

	/**
	 * Gives -1 when the element isn't there; no array has an entry at that index, so confirm
	 * stops.
	 */
	private selectedIn(listId: string): number {
		const list = document.querySelector<HTMLSelectElement>(`#${this.id} #${listId}-input`);
		return list?.selectedIndex ?? -1;
	}
}

const byName = (a: { name: string }, b: { name: string }) => a.name.localeCompare(b.name);

/**
 * Entries are sent as bare names, so a row is known only by its position. The selected row goes
 * out as text, "0" even for an empty list.
 */
function describeList(
	id: string,
	entries: { name: string }[],
	selected: number,
	labelledBy: string,
): WidgetJSON {
	return {
		id,
		type: 'listbox',
		entries: entries.map(({ name }) => name),
		selectedCount: 1,
		selectedEntries: [String(selected)],
		labelledBy,
	};
}
