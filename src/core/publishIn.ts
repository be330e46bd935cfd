/**
 * What a feature adds to a namespace on the window as it loads, for host pages, extensions and the console. `publish.ts`
 * has made the namespaces before that.
 */

type Namespaces = Record<'vexa', object>;

export function publishIn(namespace: keyof Namespaces, members: object): void {
	Object.assign((window as unknown as Namespaces)[namespace], members);
}
