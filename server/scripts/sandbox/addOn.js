/**
 * What add-ons for Apps Script find in the sandbox, beside `vyx`: the least of that platform's services. Their user's page
 * keeps what they store, asks, shows pages and fetches; the script waits.
 */
{
	const { askServer, vyx, console } = /** @type {any} */ (globalThis);
	/** @type {(method: string, ...args: unknown[]) => any} */
	const askPage = (method, ...args) => askServer('askPage', method, ...args);

	// --- Storage
	/** @param {{ IsPresent?: boolean, Value?: string } | null} found */
	const valueIn = (found) => (found?.IsPresent ? found.Value : null);

	const properties = {
		getProperty: (/** @type {string} */ name) => valueIn(askPage('userPropGetProperty', name)),
		setProperty(/** @type {string} */ name, /** @type {unknown} */ value) {
			askPage('userPropSetProperty', name, String(value));
			return properties;
		},
		deleteProperty(/** @type {string} */ name) {
			askPage('userPropDeleteProperty', name);
			return properties;
		},
		getKeys: () => askPage('userPropGetKeys') ?? [],
		deleteAllProperties() {
			askPage('userPropDeleteAll');
			return properties;
		},
	};
	const getProperties = () => properties;

	/** @param {string} scope */
	const cache = (scope) => () => ({
		get: (/** @type {string} */ key) => valueIn(askPage('cacheGet', scope, key)),
		put: (/** @type {string} */ key, /** @type {unknown} */ value, seconds = 600) =>
			void askPage('cachePut', scope, key, String(value), seconds),
		remove: (/** @type {string} */ key) => void askPage('cacheRemove', scope, key),
	});

	// --- Pages
	/** A page of the add-on that is to be shown, as a template if it has values. */
	class HtmlOutput {
		title = '';
		/** @type {number | null} */
		width = null;
		/** @type {number | null} */
		height = null;

		/**
		 * @param {string} name
		 * @param {object | null} values
		 */
		constructor(name, values) {
			this.file = /\.html$/.test(name) ? name : `${name}.html`;
			this.values = values;
		}
		setTitle(/** @type {string} */ title) {
			this.title = title;
			return this;
		}
		setWidth(/** @type {number} */ width) {
			this.width = width;
			return this;
		}
		setHeight(/** @type {number} */ height) {
			this.height = height;
			return this;
		}
	}

	/** What a script sets on it are the values of its page. */
	class HtmlTemplate {
		#name;
		constructor(/** @type {string} */ name) {
			this.#name = name;
		}
		evaluate() {
			return new HtmlOutput(this.#name, { ...this });
		}
	}

	/** Nobody waits for it to be closed. */
	const show = (
		/** @type {string} */ method,
		/** @type {HtmlOutput} */ { file, title, values, width, height },
		ownTitle = title,
	) => askServer('tellPage', method, file, ownTitle, values, width, height);

	// --- Menus, and what is asked
	/** @type {{ functionName: string, caption: string }[]} */
	const menuItems = [];

	function createMenu() {
		/** @type {typeof menuItems} */
		const items = [];
		const menu = {
			items,
			addItem(/** @type {string} */ caption, /** @type {string} */ functionName) {
				items.push({ functionName, caption });
				return menu;
			},
			addSeparator() {
				items.push({ functionName: '', caption: '' });
				return menu;
			},
			addSubMenu(/** @type {{ items: typeof menuItems }} */ inner) {
				items.push(...inner.items);
				return menu;
			},
			addToUi: () => void menuItems.push(...items),
		};
		return menu;
	}

	const named = (/** @type {string[]} */ ...names) => Object.fromEntries(names.map((name) => [name, name]));
	const ui = {
		Button: named('CLOSE', 'OK', 'CANCEL', 'YES', 'NO'),
		ButtonSet: named('OK', 'OK_CANCEL', 'YES_NO', 'YES_NO_CANCEL'),
		/** The title and the buttons may be left out: `alert(prompt, buttons)`, `alert(title, prompt, buttons)`. */
		alert(/** @type {string[]} */ ...texts) {
			const buttons =
				texts.length > 1 && Object.hasOwn(ui.ButtonSet, texts.at(-1) ?? '') ? texts.pop() : 'OK';
			const prompt = texts.pop() ?? '';
			return askPage('alert', texts.pop() ?? '', prompt, buttons) ?? 'CLOSE';
		},
		createMenu,
		createAddonMenu: createMenu,
		showSidebar: (/** @type {HtmlOutput} */ page) => show('showSidebar', page),
		showModalDialog: (/** @type {HtmlOutput} */ page, /** @type {string} */ title) =>
			show('showDialog', page, title),
	};
	const getUi = () => ui;

	// --- Fetching
	/** Bytes as the text that they stand for; as they are if they are none. */
	function readBase64(/** @type {string} */ base64) {
		const digits = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
		let [bits, count, text] = [0, 0, ''];
		for (const digit of base64.replace(/=+$/, '')) {
			bits = ((bits << 6) | digits.indexOf(digit)) & 0xffff;
			count += 6;
			if (count < 8) continue;
			count -= 8;
			text += `%${((bits >> count) & 255).toString(16).padStart(2, '0')}`;
		}
		try {
			return decodeURIComponent(text);
		} catch {
			return text.replace(/%(..)/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
		}
	}

	const writeForm = (/** @type {object} */ fields) =>
		Object.entries(fields)
			.map((pair) => pair.map(encodeURIComponent).join('='))
			.join('&');

	/**
	 * @param {string} address
	 * @param {{
	 * 	method?: string, contentType?: string, payload?: string | object, headers?: Record<string, string>,
	 * 	followRedirects?: boolean, muteHttpExceptions?: boolean,
	 * }} options
	 */
	function fetch(address, options = {}) {
		const {
			method = 'get',
			payload = '',
			headers = {},
			followRedirects = true,
			muteHttpExceptions,
		} = options;
		const isForm = typeof payload === 'object';
		const { contentType = payload ? 'application/x-www-form-urlencoded' : '' } = options;
		const { code, headerNames, headerValues, body, error } = askPage(
			'urlFetch',
			address,
			method.toUpperCase(),
			contentType,
			isForm ? writeForm(payload) : payload,
			false,
			Object.keys(headers),
			Object.values(headers).map(String),
			followRedirects,
		) ?? { error: 'no answer' };
		if (error) throw new Error(`${address} could not be fetched: ${error}`);
		if (code >= 400 && !muteHttpExceptions) throw new Error(`${address} answered ${code}`);
		const text = readBase64(body);
		return {
			getResponseCode: () => code,
			getContentText: () => text,
			getHeaders: () =>
				Object.fromEntries(
					headerNames.map((/** @type {string} */ name, /** @type {number} */ i) => [name, headerValues[i]]),
				),
		};
	}

	// --- The document
	const cursor = { insertText: vyx.insert };
	const sheet = {
		getRange: (/** @type {string} */ address) => ({
			setValue: (/** @type {unknown} */ value) => vyx.cell(address, value),
		}),
	};

	Object.assign(globalThis, {
		Logger: { log: console.log },
		PropertiesService: {
			getUserProperties: getProperties,
			getScriptProperties: getProperties,
			getDocumentProperties: getProperties,
		},
		CacheService: {
			getUserCache: cache('user'),
			getScriptCache: cache('script'),
			getDocumentCache: cache('document'),
		},
		HtmlService: {
			createTemplateFromFile: (/** @type {string} */ name) => new HtmlTemplate(name),
			createHtmlOutputFromFile: (/** @type {string} */ name) => new HtmlOutput(name, null),
		},
		UrlFetchApp: { fetch },
		Session: { getActiveUserLocale: () => askServer('language') },
		LanguageApp: { translate: (/** @type {unknown[]} */ ...args) => askPage('translate', ...args) },
		DocumentApp: { getUi, getActiveDocument: () => ({ getCursor: () => cursor }) },
		SpreadsheetApp: { getUi, getActiveSheet: () => sheet },

		/** What the add-on offers, as the code says that it runs when a document is opened. */
		__vexaGasMenu() {
			/** @type {any} */ (globalThis).onOpen?.({ authMode: 'NONE' });
			return menuItems;
		},
	});
}
