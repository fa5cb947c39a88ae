package veilgate;

import java.lang.invoke.MethodType;
import java.lang.reflect.InvocationHandler;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.lang.reflect.Proxy;
import java.nio.charset.StandardCharsets;

/** What engine/java/java.cpp calls: finds things by their names, and hands calls of an interface over. */
final class Bridge implements InvocationHandler {
    private final long listener;

    private Bridge(long listener) {
        this.listener = listener;
    }

    static Object make(String type) throws Throwable {
        try {
            return Class.forName(type).getConstructor().newInstance();
        } catch (InvocationTargetException failure) {
            throw failure.getCause();
        }
    }

    static Object call(Object target, String name, Object[] arguments) throws Throwable {
        Method method = find(target.getClass(), name, arguments);
        if (method == null) throw new NoSuchMethodException(target.getClass().getName() + "." + name);
        try {
            return method.invoke(target, arguments);
        } catch (InvocationTargetException failure) {
            throw failure.getCause();
        }
    }

    static Object field(Object target, String name) throws ReflectiveOperationException {
        return target.getClass().getField(name).get(target);
    }

    static Object staticField(String type, String name) throws ReflectiveOperationException {
        return Class.forName(type).getField(name).get(null);
    }

    /** An object whose methods all end in {@link #called}. */
    static Object implement(String type, long listener) throws ClassNotFoundException {
        Class<?> wanted = Class.forName(type);
        return Proxy.newProxyInstance(wanted.getClassLoader(), new Class<?>[] {wanted}, new Bridge(listener));
    }

    @Override
    public Object invoke(Object proxy, Method method, Object[] arguments) {
        if (method.getDeclaringClass() == Object.class) {
            switch (method.getName()) {
                case "equals": return proxy == arguments[0];
                case "hashCode": return System.identityHashCode(proxy);
                default: return "a listener of the game";
            }
        }
        called(listener, method.getName(), arguments == null ? new Object[0] : arguments);
        return null;
    }

    private static native void called(long listener, String method, Object[] arguments);

    // Texts cross as UTF-8, which JNI's own form isn't; whatever comes back is read as a text.

    static Object of(boolean value) { return value; }
    static Object of(int value) { return value; }
    static Object of(long value) { return value; }
    static Object of(byte[] text) { return new String(text, StandardCharsets.UTF_8); }

    static byte[] text(Object value) { return value.toString().getBytes(StandardCharsets.UTF_8); }

    /** The public method that takes these arguments. A hidden class is asked by way of its public bases. */
    private static Method find(Class<?> type, String name, Object[] arguments) {
        if (type == null) return null;
        if (Modifier.isPublic(type.getModifiers()))
            for (Method method : type.getDeclaredMethods())
                if (Modifier.isPublic(method.getModifiers()) && method.getName().equals(name)
                        && takes(method.getParameterTypes(), arguments))
                    return method;
        for (Class<?> base : type.getInterfaces()) {
            Method method = find(base, name, arguments);
            if (method != null) return method;
        }
        return find(type.getSuperclass(), name, arguments);
    }

    private static boolean takes(Class<?>[] parameters, Object[] arguments) {
        if (parameters.length != arguments.length) return false;
        for (int i = 0; i < parameters.length; ++i) {
            Class<?> wanted = MethodType.methodType(parameters[i]).wrap().returnType();
            if (arguments[i] == null ? parameters[i].isPrimitive() : !wanted.isInstance(arguments[i]))
                return false;
        }
        return true;
    }
}
