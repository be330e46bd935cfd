/** Set it to true and build, to see in the browser's console who changes `app` and `app.file`, and to what. */
const ARE_WRITES_LOGGED: boolean = false;

/** The record itself; or, when writes are logged, one that names each member that is assigned to it. */
export function watchWrites<Watched extends object>(record: Watched, isLogged = ARE_WRITES_LOGGED): Watched {
	if (!isLogged) return record;
	return new Proxy(record, {
		set(target, name, value) {
			Reflect.set(target, name, value);
			globalThis.console.log(`window.app property changed: ${String(name)}`, value);
			return true;
		},
	});
}
